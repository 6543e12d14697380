#pragma once

#include "state/Commands.h"

namespace game {

// The brain challenge: so many minutes a day in matches with others, until so many days are full. They need not follow
// one another.

const DailyBrainChallengeComponent& BrainTuning(const LivePlayer& player);
bool IsBrainChallengeUnlocked(const LivePlayer& player, Time now);
inline bool HasStartedBrain(const DailyBrainChallengeState& state) { return state.selected_goal_minutes() > 0; }
bool IsBrainTodayComplete(const DailyBrainChallengeState& state);
/// Seconds still to be played today.
int BrainSecondsLeft(const DailyBrainChallengeState& state);
/// The days go on being counted from one challenge to the next: the number of this one's first day, less one.
int BrainDaysBefore(const LivePlayer& player);
/// What today's full day has brought; the last of a challenge brings more.
std::vector<Grant> BrainRewards(const LivePlayer& player);

// What opens by itself does so once a day; the choice of a goal once for each challenge.
inline const std::string BrainStartSeen = "Seen_DailyBrainChallengeStartDialog2",
                         BrainStartedSeen = "Seen_DailyBrainChallengeStartedDialog",
                         BrainCompletedSeen = "Seen_DailyBrainChallengeCompletedDialog";

PlayerCommand CreateStartDailyBrainChallengeCommand(int minutes);
PlayerCommand CreateLogDailyBrainChallengeTimeCommand(int seconds);
/// In the command that begins a new game day.
void ResetBrainDay(LivePlayer& player);
void AddBrainCommands(CommandTable& commands);

} // namespace game
