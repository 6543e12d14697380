#pragma once

#include "state/Commands.h"

namespace game {

// Some players are paid for their turns: they fill one bar after the other, and each pays some cents when it is full.
// Later bars are as long as what ads have brought so far allows.

/// Whether the player fills bars instead of having a list of offers. Nobody does without bars.
bool IsProgressiveLtv(const LivePlayer& player, Time now);

/// The bar that he is filling. Only for who fills bars.
struct ProgressiveBar {
    const RewardedAppProgressiveLtvBar* Content;
    int Turns = 0; // that it needs
    float Filled = 0;
};
ProgressiveBar GetProgressiveBar(const LivePlayer& player);

/// Counts a turn, inside a command. What it has moved is queued in the player's record until he has seen it.
void IncrementProgressiveLtv(LivePlayer& player, Time now);
/// For developers: one turn is missing.
void FillProgressiveBarNearly(LivePlayer& player, Time now);
/// Notes what ads have brought since the last time.
void TrackAccumulatedLtvPeriod(LivePlayer& player);

/// What ads for this player have brought so far counts from the beginning: once per player.
PlayerCommand CreateRewardedInitProgressiveLtvCommand();
/// He has seen what was queued, if told so.
PlayerCommand CreateRewardedIncrementProgressiveLtvCommand(bool clearStoredEvents);
void AddProgressiveLtvCommands(CommandTable& commands);

} // namespace game
