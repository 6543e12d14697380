#pragma once

#include "state/Commands.h"

namespace game {

/// For a while everything that the player does is worth more in his league. Null when none runs.
const LeagueBoosterState* FindRunningLeagueBooster(const Player& player, Time now);
/// What so many points become with it.
int WithLeagueBooster(const Player& player, int points, Time now);
/// Which of the record's boosters comes next, from 0: each one that is bought while another runs is stronger.
int NextLeagueBooster(const Player& player, const LeagueBoosterComponent& content, Time now);

/// The tier counts from 1. Without a video it costs coins.
PlayerCommand CreateActivateLeagueBoosterCommand(int tier, bool didW2e);
/// With the boosters and points that other features give away.
void AddLeagueBoosterCommands(CommandTable& commands);

} // namespace game
