#pragma once

#include "state/Commands.h"

namespace game {

// Rules of the daily brain challenge. The player chooses how many minutes to play per day, and has to reach this goal
// on several days. The days need not be consecutive.

const DailyBrainChallengeComponent& BrainTuning(const LivePlayer& player);
bool IsBrainChallengeUnlocked(const LivePlayer& player, Time now);
inline bool HasStartedBrain(const DailyBrainChallengeState& state) { return state.selected_goal_minutes() > 0; }
bool IsBrainTodayComplete(const DailyBrainChallengeState& state);
/// Returns how many seconds the player must still play to reach today's goal.
int BrainSecondsLeft(const DailyBrainChallengeState& state);
/// Returns the number of days in all earlier challenges. The displayed day numbers continue from challenge to
/// challenge, so add this number to the day of the current challenge.
int CountEarlierBrainDays(const LivePlayer& player);
/// Returns the rewards that the player has earned today; empty if the goal is not reached yet.
std::vector<Grant> BrainRewards(const LivePlayer& player);

inline const std::string BrainStartSeenFlag = "Seen_DailyBrainChallengeStartDialog2",
                         BrainStartedSeenFlag = "Seen_DailyBrainChallengeStartedDialog",
                         BrainCompletedSeenFlag = "Seen_DailyBrainChallengeCompletedDialog";

PlayerCommand CreateStartDailyBrainChallengeCommand(int minutes);
PlayerCommand CreateLogDailyBrainChallengeTimeCommand(int seconds);
/// Resets the time played today, and ends a challenge that is complete. Called when a new day begins.
void ResetBrainDay(LivePlayer& player);
void AddBrainCommands(CommandTable& commands);

} // namespace game
