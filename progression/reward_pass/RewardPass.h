#pragma once

#include "state/Commands.h"

namespace game {

// The reward pass: seasons of some weeks, in which challenges bring keys, and so many keys open a tier. Each tier has a
// reward for everybody, and one for who has bought the season's pass. Seasons are events of the service.

const RewardPassComponent& PassContent(const LivePlayer& player);

/// Of one season; one that has not begun when the player's record is that of another.
const RewardPassState& PassOf(const Player& player, std::int64_t eventId);

/// Bought, and it has paid nothing: when its season is over it counts for the next one.
bool IsPassUnused(const RewardPassState& pass);
/// So late in the season, and with so few tiers reached, a pass would not bring back its price: who buys it then has it
/// for the next one too.
bool IsNextSeasonIncluded(const LivePlayer& player, Time now);
/// He has one that waits for the next season: none ran when he bought it, it came with a late one, or it was of no use.
bool HasPassForNextSeason(const Player& player);

/// From tier 0: claiming one claims all before it.
bool IsTierComplete(const LivePlayer& player, int tierIndex, Time now);
/// What a tier pays this player; none where that track has nothing.
std::optional<Grant> NormalGrant(const LivePlayer& player, int tierIndex, Time now);
std::optional<Grant> PremiumGrant(const LivePlayer& player, int tierIndex, Time now);
/// What was reached and not fetched yet, on both tracks as far as he has them.
std::vector<Grant> UnclaimedPassRewards(const LivePlayer& player, std::int64_t eventId, Time now);
/// The tier that he works towards, or could fetch; one past the last at the end.
int GetCurrentTierIndex(const LivePlayer& player, std::int64_t eventId, Time now);

/// Pays what is reached up to that tier and was not paid yet, on one track.
PlayerCommand CreateRewardPassClaimRewardsCommand(std::int64_t eventId, int tierIndex, bool premium);
/// The season of another event begins: what was reached in the last one is paid, then the keys count anew.
PlayerCommand CreateRewardPassResetCommand(std::int64_t eventId);
void AddRewardPassCommands(CommandTable& commands);

/// The season that runs, for who buys the pass; 0 without one. When it ends. And tiles that a season may give away.
inline std::int64_t (*CurrentPassEvent)() = [] { return std::int64_t(0); };
inline Time (*CurrentPassEnd)() = [] { return Time::max(); };
inline std::vector<int> (*PastPassTiles)() = [] { return std::vector<int>(); };

} // namespace game
