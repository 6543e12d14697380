#pragma once

#include "state/Grants.h"

namespace game {

PlayerCommand CreateRecordXPromoImpressionCommand(std::int64_t promotion);
/// Succeeds a second time too, and gives nothing then.
PlayerCommand CreateClaimXPromoRewardCommand(std::int64_t promotion, const GrantList& rewards);
void AddXPromoCommands(CommandTable& commands);

} // namespace game
