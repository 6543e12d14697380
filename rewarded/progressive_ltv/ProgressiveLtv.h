#pragma once

#include "state/Commands.h"

namespace game {

// Some players earn real money by playing. Each turn fills a part of a progress bar, and each full bar pays some cents.

/// Whether the player fills bars instead of completing offers. Always false if the content has no bars.
bool IsProgressiveLtv(const LivePlayer& player, Time now);

/// The bar that the player is filling. Available only if IsProgressiveLtv is true.
struct ProgressiveBar {
    const RewardedAppProgressiveLtvBar* Content;
    int Turns = 0; // number of turns needed to fill the bar
    float FilledFraction = 0;
};
ProgressiveBar GetProgressiveBar(const LivePlayer& player);

/// Counts a turn. Call this from a command. If the turn fills a segment of the bar, the progress is queued in the
/// player's record until the game shows it.
void IncrementProgressiveLtv(LivePlayer& player, Time now);
/// For developers: fills the bar until only one turn is missing.
void FillProgressiveBarExceptLastTurn(LivePlayer& player, Time now);
/// Records the player's ad revenue since the last call.
void TrackAccumulatedLtvPeriod(LivePlayer& player);

/// Stores the player's ad revenue so far, in whole cents. Has an effect only once for each player.
PlayerCommand CreateRewardedInitProgressiveLtvCommand();
/// Creates a command that deletes the queued progress events. Does nothing if `clearStoredEvents` is false.
PlayerCommand CreateRewardedIncrementProgressiveLtvCommand(bool clearStoredEvents);
void AddProgressiveLtvCommands(CommandTable& commands);

} // namespace game
