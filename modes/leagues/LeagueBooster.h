#pragma once

#include "state/Commands.h"

namespace game {

/// Returns the active booster; null if there is none. A booster increases all league points for a limited time.
const LeagueBoosterState* FindRunningLeagueBooster(const Player& player, Time now);
/// Returns the points with the bonus of the active booster. Without a booster, returns them unchanged.
int BoostLeaguePoints(const Player& player, int points, Time now);
/// Returns the tier above the active booster's, counted from 0. If the highest tier is active, returns that tier again.
/// Returns 0 if no booster is active.
int NextLeagueBoosterIndex(const Player& player, const LeagueBoosterComponent& content, Time now);

/// Creates the command that activates a booster. `tier` counts from 1; 0 selects the next tier. `didW2e`: the player
/// has watched a video for the booster.
PlayerCommand CreateActivateLeagueBoosterCommand(int tier, bool didW2e);
/// Registers the command that activates a booster. Also registers the grant type for boosters that are rewards.
void AddLeagueBoosterCommands(CommandTable& commands);

} // namespace game
