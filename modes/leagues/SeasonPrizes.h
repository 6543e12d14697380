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
/// Grants a season's reward and returns it for display. Also call this if the season brought no reward: it records that
/// the player has seen the result, which would otherwise be shown again.
platform::DetachedTask<std::vector<game::Grant>> ClaimSeason(LeagueReward season);

} // namespace client
