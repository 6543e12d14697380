#pragma once

#include "state/Commands.h"

namespace game {

// A daily bonus is a recurring gift: random cards, rewards for turns played, or a ladder of gifts for videos. The
// content defines its kind and period. The player's progress is in the record's `daily_bonus`, by entity template id.

/// Whether the player has unlocked the bonus.
bool IsDailyBonusUnlocked(const LivePlayer& player, int etid, Time now);
/// Returns the player's progress; null before the first period has started.
const DailyBonusState* FindDailyBonusState(const Player& player, int etid);

/// Whether a new period is due; CreateUpdateDailyBonusStateCommand starts it.
bool DailyBonusUpdateRequired(const LivePlayer& player, int etid, Time now);
/// Whether there is a reward to claim. Rewards that cost a video count too.
bool HasClaimableReward(const LivePlayer& player, int etid, Time now);
/// Returns the time until the next period; 0 if that time has come, or if the player does not have the bonus yet. If
/// the bonus is a ladder of gifts for watching videos, returns the time until its next free gift.
TimeSpan TimeUntilClaimable(const LivePlayer& player, int etid, Time now);

/// Starts a new period if one is due.
PlayerCommand CreateUpdateDailyBonusStateCommand(int etid);
/// Creates a command that claims a reward of the bonus. `index` is the tapped card or the step of a ladder; -1 is the
/// ladder's free gift.
PlayerCommand CreateClaimDailyBonusCommand(int etid, int index = 0);
/// Creates a command that adds 1 to a counter of the bonus: DailyTurnsPlayed or DailyCardPicks.
PlayerCommand CreateIncrementDailyBonusProgressCommand(int etid, std::string progressKey);
void AddDailyBonusCommands(CommandTable& commands);

} // namespace game
