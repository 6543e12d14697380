#pragma once

#include "state/Commands.h"

namespace game {

// In a season of the reward pass, challenges give keys, and keys unlock tiers.

const RewardPassComponent& PassContent(const LivePlayer& player);

/// Returns the player's state in a season. If the record contains another season, returns the state of a player who has
/// just begun.
const RewardPassState& PassOf(const Player& player, std::int64_t eventId);

/// Whether the player has bought the pass but has not received anything for it. When the season ends, such a pass is
/// kept for the next season.
bool IsPassUnused(const RewardPassState& pass);
/// Whether a pass bought now is also valid for the next season.
bool IsNextSeasonIncluded(const LivePlayer& player, Time now);
bool HasPassForNextSeason(const Player& player);

/// Whether the player has enough keys for a tier; `tierIndex` counts from 0.
bool IsTierComplete(const LivePlayer& player, int tierIndex, Time now);
/// Returns the free reward of a tier for this player; PremiumGrant returns the premium reward. None if the tier has no
/// such reward.
std::optional<Grant> NormalGrant(const LivePlayer& player, int tierIndex, Time now);
std::optional<Grant> PremiumGrant(const LivePlayer& player, int tierIndex, Time now);
/// Returns the rewards that the player has reached but not claimed. Includes premium rewards only if the player has the
/// pass.
std::vector<Grant> UnclaimedPassRewards(const LivePlayer& player, std::int64_t eventId, Time now);
/// Returns the index of the first tier that is not claimed yet. If all are claimed, returns the number of tiers.
int GetCurrentTierIndex(const LivePlayer& player, std::int64_t eventId, Time now);

/// Grants the unclaimed rewards up to this tier: the premium rewards if `premium` is true, otherwise the free ones.
/// Leaves out tiers that the player has not reached.
PlayerCommand CreateRewardPassClaimRewardsCommand(std::int64_t eventId, int tierIndex, bool premium);
/// Starts the season that belongs to this event. Grants the unclaimed rewards of the previous season, and removes the
/// keys that the player collected in it.
PlayerCommand CreateRewardPassResetCommand(std::int64_t eventId);
void AddRewardPassCommands(CommandTable& commands);

/// RewardPassManager sets these functions. CurrentPassEvent returns the event id of the running season; 0 if there is
/// none.
inline std::int64_t (*CurrentPassEvent)() = [] { return std::int64_t(0); };
inline Time (*CurrentPassEnd)() = [] { return Time::max(); };
inline std::vector<int> (*PastPassTiles)() = [] { return std::vector<int>(); };

} // namespace game
