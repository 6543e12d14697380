#pragma once

#include "platform/core/Task.h"
#include "services/social/LeagueReward.h"
#include "state/Commands.h"

namespace game {

/// Gives the reward of a season once, however often it is sent. It answers with what was given then.
PlayerCommand CreateClaimLeagueRewardsCommand(int season, int position, std::string note,
                                              const std::vector<Grant>& grants);
void AddSeasonPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Seasons that ended for the player and that his record does not have; the latest first.
std::vector<LeagueReward> FindUnclaimedSeasons();
/// The player has it when this ends, and whoever asked only shows it: what was given. A season without a prize is
/// claimed like any other, else it comes back.
platform::Errand<std::vector<game::Grant>> ClaimSeason(LeagueReward season);

} // namespace client
