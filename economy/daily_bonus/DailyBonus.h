#pragma once

#include "state/Commands.h"

namespace game {

// A recurring gift: random cards, rewards for turns played, or a ladder of videos. The content defines its kind and
// period; the player's progress is in `daily_bonus`, by entity template id.

/// Whether the player has unlocked the bonus.
bool IsDailyBonusUnlocked(const LivePlayer& player, int etid, Time now);
/// Returns the player's progress; null before the first period.
const DailyBonusState* FindDailyBonusState(const Player& player, int etid);

/// Whether a new period is due; UpdateDailyBonusState starts it.
bool DailyBonusUpdateRequired(const LivePlayer& player, int etid, Time now);
/// Whether there is a reward to claim, even if it costs a video.
bool HasClaimableReward(const LivePlayer& player, int etid, Time now);
/// Returns the time until the next period, or until the ladder's next free gift; 0 if that is due.
TimeSpan TimeUntilClaimable(const LivePlayer& player, int etid, Time now);

/// Starts a new period if one is due.
PlayerCommand CreateUpdateDailyBonusStateCommand(int etid);
/// Claims a reward; the result lists the grants, none if nothing is due any more. `index` is the tapped card, or the
/// step of the ladder (-1 for the free gift).
PlayerCommand CreateClaimDailyBonusCommand(int etid, int index = 0);
/// Counts a turn that was played, or an extra pick that was paid for.
PlayerCommand CreateIncrementDailyBonusProgressCommand(int etid, std::string progressKey);
void AddDailyBonusCommands(CommandTable& commands);

} // namespace game
