#pragma once

#include "state/Grants.h"

namespace game {

PlayerCommand CreateRecordXPromoImpressionCommand(std::int64_t promotion);
/// Gives the rewards of a promotion once. Repeated commands succeed without a reward.
PlayerCommand CreateClaimXPromoRewardCommand(std::int64_t promotion, const GrantList& rewards);
void AddXPromoCommands(CommandTable& commands);

} // namespace game
