#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// What the player has allowed, as the consent platform leaves it in the device's shared preferences: under names and
/// in forms that all who ask for consent agree on.
namespace ConsentData {

/// The stored value of that name, such as "PublisherCC"; empty or -1 for none.
std::string GetIABString(std::string_view name);
int GetIABInt(std::string_view name);
void SetIABInt(std::string_view name, int value);

/// Numbers of those that have a "1" in a text of digits, counted from 1.
std::vector<int> PositionsOfOnes(std::string_view digits);

/// How many have the player's consent, and how many go without it for a reason of their own.
struct Counts {
    int consents = 0, legitimateInterests = 0;
};
/// Of "Vendor", "Purpose", "Publisher" or "PublisherCustomPurposes".
Counts CountFor(std::string_view group);

/// Further providers: "2~1.35.41~dv.9.21".
struct AdditionalConsent {
    int version = 0;
    std::vector<int> consented, disclosed;
};
std::optional<AdditionalConsent> ParseAdditionalConsent(std::string_view text);
std::optional<AdditionalConsent> GetAdditionalConsent();

} // namespace ConsentData

} // namespace client
