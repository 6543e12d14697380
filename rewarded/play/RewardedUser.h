#pragma once

#include "app/util/Json.h"

#include <set>

namespace client {

/// What the player has done in one of the partners' games, and which of its offers he has seen.
struct RewardedAppProgress {
    bool IsInstalled = false;
    std::set<std::int64_t> Completed;
    std::map<std::int64_t, platform::Time> Extended; ///< since when
};

/// The player's account at the service that pays for playing. All money is in US cents.
struct RewardedUser {
    std::int64_t UserId = 0, PlayerId = 0;
    int Coins = 0, Pennies = 0; ///< that he has not turned into something else yet
    int PaidOutPennies = 0, PendingPennies = 0;
    std::map<std::int64_t, RewardedAppProgress> ProgressionByApp;
    std::map<std::string, int, std::less<>> ExperimentOverrides, Variants;

    bool HasCompleted(std::int64_t app, std::int64_t offer) const;
    /// None for an offer that he has not been shown.
    std::optional<platform::Time> ExtendedOn(std::int64_t app, std::int64_t offer) const;
    /// What is set for him alone goes first.
    int GetExperimentVariant(std::string_view experiment, int defaultValue = 0) const;

    /// Single parts that cannot be read are logged and left out.
    static RewardedUser Parse(const json::object& members);
};

/// Experiments of that service.
namespace RewardedExperiments {
inline constexpr const char *LtvPayouts = "ltv_based_payouts", *ProgressiveLtv = "progressive_ltv";
}

/// "$12.50" in the player's own number format.
std::string FormatPennies(std::int64_t pennies);

} // namespace client
