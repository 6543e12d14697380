#pragma once

#include "app/util/Json.h"

#include <set>

namespace client {

struct RewardedAppProgress {
    bool IsInstalled = false;
    std::set<std::int64_t> Completed;
    std::map<std::int64_t, platform::Time> FirstSeen; ///< time at which the player first saw each offer, by offer id
};

/// The player's account at the service that pays players. All amounts of money are in US cents.
struct RewardedUser {
    std::int64_t UserId = 0, PlayerId = 0;
    int Coins = 0, Pennies = 0; ///< coins that are not exchanged yet, and cents that are not paid out yet
    int PaidOutPennies = 0, PendingPennies = 0;
    std::map<std::int64_t, RewardedAppProgress> ProgressionByApp;
    std::map<std::string, int, std::less<>> ExperimentOverrides, Variants;

    bool HasCompleted(std::int64_t app, std::int64_t offer) const;
    /// Returns when the player first saw the offer; none if the player has not seen it.
    std::optional<platform::Time> FirstSeenOn(std::int64_t app, std::int64_t offer) const;
    /// Returns the player's variant of one of the service's experiments. A variant that was set for this player by a
    /// developer has priority.
    int GetExperimentVariant(std::string_view experiment, int defaultValue = 0) const;

    /// Parses an account. Skips invalid parts.
    static RewardedUser Parse(const json::object& members);
};

/// Names of the service's experiments, for RewardedUser::GetExperimentVariant.
namespace RewardedExperiments {
inline constexpr const char *LtvPayouts = "ltv_based_payouts", *ProgressiveLtv = "progressive_ltv";
}

/// Formats an amount in cents as a text such as "$12.50", in the number format of the player's region.
std::string FormatPennies(std::int64_t pennies);

} // namespace client
