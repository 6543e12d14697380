#pragma once

#include "platform/core/Task.h"
#include "services/social/LeagueReward.h"
#include "state/Commands.h"

namespace game {

/// Grants a season's reward once, even if the command is resent. The command's result always lists the granted rewards.
PlayerCommand CreateClaimLeagueRewardsCommand(int season, int position, std::string note,
                                              const std::vector<Grant>& grants);
void AddSeasonPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Returns ended seasons whose reward the player has not claimed, latest first.
std::vector<LeagueReward> FindUnclaimedSeasons();
/// Grants a season's reward. Also call this for a season without a reward, or its result will be shown again.
platform::DetachedTask<std::vector<game::Grant>> ClaimSeason(LeagueReward season);

} // namespace client
