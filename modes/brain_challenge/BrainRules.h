#pragma once

#include "state/Commands.h"

namespace game {

// The brain challenge: the player chooses a daily goal in minutes, and reaches it on several days by playing classic
// matches. The days need not be consecutive.

const DailyBrainChallengeComponent& BrainTuning(const LivePlayer& player);
bool IsBrainChallengeUnlocked(const LivePlayer& player, Time now);
inline bool HasStartedBrain(const DailyBrainChallengeState& state) { return state.selected_goal_minutes() > 0; }
bool IsBrainTodayComplete(const DailyBrainChallengeState& state);
/// Returns how many seconds the player must still play to reach today's goal.
int BrainSecondsLeft(const DailyBrainChallengeState& state);
/// Returns the number of days in the challenges that the player completed before the current one. Add it to the number
/// of a day for display, because the numbers continue: if a challenge has seven days, the next one begins with day 8.
int CountEarlierBrainDays(const LivePlayer& player);
/// Returns the rewards that the player has earned today: one for reaching the goal and, on the last day of a challenge,
/// another one for the whole challenge. Empty if the goal is not reached yet.
std::vector<Grant> BrainRewards(const LivePlayer& player);

// Names of the flags that mark a dialog as shown, so that it does not open automatically again. The first flag is
// cleared with each new challenge, the others each day.
inline const std::string BrainStartSeenFlag = "Seen_DailyBrainChallengeStartDialog2",
                         BrainStartedSeenFlag = "Seen_DailyBrainChallengeStartedDialog",
                         BrainCompletedSeenFlag = "Seen_DailyBrainChallengeCompletedDialog";

PlayerCommand CreateStartDailyBrainChallengeCommand(int minutes);
PlayerCommand CreateLogDailyBrainChallengeTimeCommand(int seconds);
/// Called when a new day begins. Resets the day's progress. If the challenge is completed, also resets the challenge,
/// so that the player can begin another one.
void ResetBrainDay(LivePlayer& player);
void AddBrainCommands(CommandTable& commands);

} // namespace game
