#pragma once

#include "state/Grants.h"

namespace game {

PlayerCommand CreateRecordXPromoImpressionCommand(std::int64_t promotion);
/// Creates a command that gives the rewards of a promotion once. If it is repeated, it succeeds without a reward.
PlayerCommand CreateClaimXPromoRewardCommand(std::int64_t promotion, const GrantList& rewards);
void AddXPromoCommands(CommandTable& commands);

} // namespace game
