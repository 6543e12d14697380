#pragma once

#include "state/Commands.h"

namespace game {

// Some players are paid for their turns: they fill one bar after the other, and each full bar pays some cents. The
// length of later bars depends on the ad revenue so far.

/// Whether the player fills bars instead of completing offers. False if the content has no bars.
bool IsProgressiveLtv(const LivePlayer& player, Time now);

/// The bar that the player is filling. Requires IsProgressiveLtv.
struct ProgressiveBar {
    const RewardedAppProgressiveLtvBar* Content;
    int Turns = 0; // needed to fill the bar
    float Filled = 0;
};
ProgressiveBar GetProgressiveBar(const LivePlayer& player);

/// Counts a turn; to be called by a command. The progress is queued in the player's record until it is shown.
void IncrementProgressiveLtv(LivePlayer& player, Time now);
/// For developers: fills the bar up to the last turn.
void FillProgressiveBarNearly(LivePlayer& player, Time now);
/// Records the ad revenue since the last call.
void TrackAccumulatedLtvPeriod(LivePlayer& player);

/// Starts the record of ad revenue at the player's present total, once per player.
PlayerCommand CreateRewardedInitProgressiveLtvCommand();
/// Clears the queued progress, if `clearStoredEvents` is set.
PlayerCommand CreateRewardedIncrementProgressiveLtvCommand(bool clearStoredEvents);
void AddProgressiveLtvCommands(CommandTable& commands);

} // namespace game
