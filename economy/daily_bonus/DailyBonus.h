#pragma once

#include "state/Commands.h"

namespace game {

// A gift that comes back by itself: a hand of cards, steps of turns, or a ladder of videos. Its record says which, and
// when the next one is due. What the player has had of it lies in his record, by the bonus.

/// Whether he has it at all.
bool IsDailyBonusUnlocked(const LivePlayer& player, int etid, Time now);
/// What he has had of it; null before the first day.
const DailyBonusState* FindDailyBonusState(const Player& player, int etid);

/// Whether a new period has begun, or the very first. UpdateDailyBonusState begins it.
bool DailyBonusUpdateRequired(const LivePlayer& player, int etid, Time now);
/// Whether there is something to take: a card, free or not, a step that he has reached, or a step of the ladder.
bool HasClaimableReward(const LivePlayer& player, int etid, Time now);
/// How long until the next period, on the ladder until the next free gift; nothing when that is due.
TimeSpan TimeUntilClaimable(const LivePlayer& player, int etid, Time now);

/// Begins a new period if it is time.
PlayerCommand CreateUpdateDailyBonusStateCommand(int etid);
/// Of a hand of cards the index is the place that he has tapped; of the ladder -1 for the free gift, else the step.
/// Tells what was given: nothing when it is not due any more.
PlayerCommand CreateClaimDailyBonusCommand(int etid, int index = 0);
/// Counts a turn that was played, or a pick that was paid for.
PlayerCommand CreateIncrementDailyBonusProgressCommand(int etid, std::string progressKey);
void AddDailyBonusCommands(CommandTable& commands);

} // namespace game
