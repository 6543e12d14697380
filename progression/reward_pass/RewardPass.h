#pragma once

#include "state/Commands.h"

namespace game {

// The reward pass: seasons of some weeks, in which challenges give keys, and keys unlock tiers. Each tier has a free
// reward, and a premium one for players who have bought the season's pass. Seasons are events of the service.

const RewardPassComponent& PassContent(const LivePlayer& player);

/// Returns the player's state in a season; an initial one if the record is of another season.
const RewardPassState& PassOf(const Player& player, std::int64_t eventId);

/// Whether the pass was bought but has paid nothing yet. After the season it is carried over to the next one.
bool IsPassUnused(const RewardPassState& pass);
/// Whether a purchase now includes the next season. Late in a season, with few tiers reached, the pass would not be
/// worth its price.
bool IsNextSeasonIncluded(const LivePlayer& player, Time now);
/// Whether the player has a pass for the next season: bought between seasons, included in a late purchase, or carried
/// over unused.
bool HasPassForNextSeason(const Player& player);

/// Whether the player has enough keys for a tier, counted from 0.
bool IsTierComplete(const LivePlayer& player, int tierIndex, Time now);
/// Returns the reward of a tier's free track for this player; PremiumGrant that of the premium track. None if there is
/// none.
std::optional<Grant> NormalGrant(const LivePlayer& player, int tierIndex, Time now);
std::optional<Grant> PremiumGrant(const LivePlayer& player, int tierIndex, Time now);
/// Returns the rewards that are reached but not claimed, on the tracks that the player has.
std::vector<Grant> UnclaimedPassRewards(const LivePlayer& player, std::int64_t eventId, Time now);
/// Returns the first tier that is not claimed yet; one past the last at the end.
int GetCurrentTierIndex(const LivePlayer& player, std::int64_t eventId, Time now);

/// Grants the unpaid rewards of one track up to a tier, as far as they are reached.
PlayerCommand CreateRewardPassClaimRewardsCommand(std::int64_t eventId, int tierIndex, bool premium);
/// Starts the season of another event: grants the unclaimed rewards of the last season, then resets the keys.
PlayerCommand CreateRewardPassResetCommand(std::int64_t eventId);
void AddRewardPassCommands(CommandTable& commands);

/// Set by RegisterRewardPass: the running season (0 for none), its end, and tile styles of past events that a season
/// may give.
inline std::int64_t (*CurrentPassEvent)() = [] { return std::int64_t(0); };
inline Time (*CurrentPassEnd)() = [] { return Time::max(); };
inline std::vector<int> (*PastPassTiles)() = [] { return std::vector<int>(); };

} // namespace game
