#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The player's consent, in the IAB TCF format.
namespace ConsentData {

/// Returns the stored text with this name, such as "PublisherCC"; empty if there is none. GetIABInt returns a stored
/// number; -1 if there is none.
std::string GetIABString(std::string_view name);
int GetIABInt(std::string_view name);
void SetIABInt(std::string_view name, int value);

/// Returns the positions of all digits "1" in the text, counted from 1. In stored consents, these are the ids of
/// vendors or purposes.
std::vector<int> PositionsOfOnes(std::string_view digits);

/// The number of vendors or purposes that the player has consented to, and the number of those that rely on a
/// legitimate interest instead.
struct ConsentCounts {
    int consents = 0, legitimateInterests = 0;
};
/// Counts the player's consents in a group: "Vendor", "Purpose", "Publisher" or "PublisherCustomPurposes".
ConsentCounts CountConsents(std::string_view group);

/// The player's consent for ad vendors that are not in the IAB's list. It is stored as text: "2~1.35.41~dv.9.21".
struct AdditionalConsent {
    int version = 0;
    std::vector<int> consented, disclosed;
};
std::optional<AdditionalConsent> ParseAdditionalConsent(std::string_view text);
std::optional<AdditionalConsent> GetAdditionalConsent();

} // namespace ConsentData

} // namespace client
