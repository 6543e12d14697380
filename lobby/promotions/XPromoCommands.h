#pragma once

#include "state/Grants.h"

namespace game {

PlayerCommand CreateRecordXPromoImpressionCommand(std::int64_t promotion);
/// Grants the rewards once. Further calls succeed, but grant nothing.
PlayerCommand CreateClaimXPromoRewardCommand(std::int64_t promotion, const GrantList& rewards);
void AddXPromoCommands(CommandTable& commands);

} // namespace game
