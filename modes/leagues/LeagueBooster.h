#pragma once

#include "state/Commands.h"

namespace game {

/// Returns the active booster; null if there is none. A booster increases all league points for a limited time.
const LeagueBoosterState* FindRunningLeagueBooster(const Player& player, Time now);
/// Returns the points increased by the active booster, if any.
int BoostLeaguePoints(const Player& player, int points, Time now);
/// Returns the tier of the next booster to buy, from 0. Each booster bought while another is active is one tier
/// stronger, up to the strongest tier.
int NextLeagueBoosterIndex(const Player& player, const LeagueBoosterComponent& content, Time now);

/// Activates a booster. `tier` counts from 1; 0 selects the next tier. `didW2e` means that the player has watched a
/// video. The booster is then free if the content offers this tier for a video. Otherwise it costs coins.
PlayerCommand CreateActivateLeagueBoosterCommand(int tier, bool didW2e);
/// Registers the command that activates a booster. Also registers the grant type for boosters that are rewards.
void AddLeagueBoosterCommands(CommandTable& commands);

} // namespace game
