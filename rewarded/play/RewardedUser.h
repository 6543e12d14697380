#pragma once

#include "app/util/Json.h"

#include <set>

namespace client {

/// The player's progress in one of the partners' games, and the offers shown so far.
struct RewardedAppProgress {
    bool IsInstalled = false;
    std::set<std::int64_t> Completed;
    std::map<std::int64_t, platform::Time> Extended; ///< when each offer was first shown
};

/// The player's account at the service that pays for playing. All money is in US cents.
struct RewardedUser {
    std::int64_t UserId = 0, PlayerId = 0;
    int Coins = 0, Pennies = 0; ///< not exchanged or paid out yet
    int PaidOutPennies = 0, PendingPennies = 0;
    std::map<std::int64_t, RewardedAppProgress> ProgressionByApp;
    std::map<std::string, int, std::less<>> ExperimentOverrides, Variants;

    bool HasCompleted(std::int64_t app, std::int64_t offer) const;
    /// Returns when the offer was first shown; none if it was not.
    std::optional<platform::Time> ExtendedOn(std::int64_t app, std::int64_t offer) const;
    /// Returns the player's variant. An override for this player comes first.
    int GetExperimentVariant(std::string_view experiment, int defaultValue = 0) const;

    /// Logs and skips invalid parts.
    static RewardedUser Parse(const json::object& members);
};

/// Experiments of the service that pays for playing.
namespace RewardedExperiments {
inline constexpr const char *LtvPayouts = "ltv_based_payouts", *ProgressiveLtv = "progressive_ltv";
}

/// Returns an amount such as "$12.50", in the player's number format.
std::string FormatPennies(std::int64_t pennies);

} // namespace client
