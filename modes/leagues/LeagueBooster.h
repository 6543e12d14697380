#pragma once

#include "state/Commands.h"

namespace game {

/// Returns the running booster, which raises all league points for a while; null if none runs.
const LeagueBoosterState* FindRunningLeagueBooster(const Player& player, Time now);
/// Returns the points as raised by the running booster.
int BoostLeaguePoints(const Player& player, int points, Time now);
/// Returns the index of the next booster, from 0. Each booster bought while another runs is one tier stronger.
int NextLeagueBoosterIndex(const Player& player, const LeagueBoosterComponent& content, Time now);

/// `tier` counts from 1. The booster costs coins unless the player watched a video for it.
PlayerCommand CreateActivateLeagueBoosterCommand(int tier, bool didW2e);
/// Also registers the grant with which other features give boosters away.
void AddLeagueBoosterCommands(CommandTable& commands);

} // namespace game
