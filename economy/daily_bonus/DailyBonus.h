#pragma once

#include "state/Commands.h"

namespace game {

// A daily bonus is a recurring gift: random cards, rewards for turns played, or a series of gifts for watching videos.
// The content records define the kind and the period of each bonus. The player's progress is stored in the record's
// `daily_bonus`; key: entity template id of the bonus.

/// Whether the player has unlocked the bonus.
bool IsDailyBonusUnlocked(const LivePlayer& player, int etid, Time now);
/// Returns the player's progress; null before the first period has started.
const DailyBonusState* FindDailyBonusState(const Player& player, int etid);

/// Whether a new period is due; CreateUpdateDailyBonusStateCommand starts it.
bool DailyBonusUpdateRequired(const LivePlayer& player, int etid, Time now);
/// Whether there is a reward to claim. Rewards that cost a video count too.
bool HasClaimableReward(const LivePlayer& player, int etid, Time now);
/// Returns the time until the next period begins; 0 if the player does not have the bonus yet. For a ladder of gifts
/// for watching videos, this is the time until the next gift without a video.
TimeSpan TimeUntilClaimable(const LivePlayer& player, int etid, Time now);

/// Creates a command that starts a new period if one is due.
PlayerCommand CreateUpdateDailyBonusStateCommand(int etid);
/// Creates a command that claims a reward of the bonus. `index` is the tapped card or the step of a ladder; -1 is the
/// ladder's free gift.
PlayerCommand CreateClaimDailyBonusCommand(int etid, int index = 0);
/// Creates a command that adds 1 to a counter of the bonus: DailyTurnsPlayed or DailyCardPicks.
PlayerCommand CreateIncrementDailyBonusProgressCommand(int etid, std::string progressKey);
void AddDailyBonusCommands(CommandTable& commands);

} // namespace game
