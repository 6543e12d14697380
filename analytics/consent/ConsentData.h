#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// Reads the player's consent from the device's shared preferences, where the consent platform stores it in the IAB TCF
/// format.
namespace ConsentData {

/// Returns the stored value, such as that of "PublisherCC"; empty or -1 if there is none.
std::string GetIABString(std::string_view name);
int GetIABInt(std::string_view name);
void SetIABInt(std::string_view name, int value);

/// Returns the positions of all "1" digits, counted from 1.
std::vector<int> PositionsOfOnes(std::string_view digits);

/// Numbers of vendors or purposes with the player's consent, and with a legitimate interest instead.
struct ConsentCounts {
    int consents = 0, legitimateInterests = 0;
};
/// The group is "Vendor", "Purpose", "Publisher" or "PublisherCustomPurposes".
ConsentCounts CountConsents(std::string_view group);

/// Consent for ad vendors outside the IAB's list: "2~1.35.41~dv.9.21".
struct AdditionalConsent {
    int version = 0;
    std::vector<int> consented, disclosed;
};
std::optional<AdditionalConsent> ParseAdditionalConsent(std::string_view text);
std::optional<AdditionalConsent> GetAdditionalConsent();

} // namespace ConsentData

} // namespace client
