#pragma once

#include "state/Commands.h"

namespace game {

// The player reaches a daily goal in minutes on several days, which need not be consecutive.

const DailyBrainChallengeComponent& BrainTuning(const LivePlayer& player);
bool IsBrainChallengeUnlocked(const LivePlayer& player, Time now);
inline bool HasStartedBrain(const DailyBrainChallengeState& state) { return state.selected_goal_minutes() > 0; }
bool IsBrainTodayComplete(const DailyBrainChallengeState& state);
/// Returns how many seconds the player must still play to reach today's goal.
int BrainSecondsLeft(const DailyBrainChallengeState& state);
/// Add the result to the number of a day for display, since the numbers continue from challenge to challenge.
int CountEarlierBrainDays(const LivePlayer& player);
/// Returns the rewards that the player has earned today; empty if the goal is not reached yet.
std::vector<Grant> BrainRewards(const LivePlayer& player);

inline const std::string BrainStartSeenFlag = "Seen_DailyBrainChallengeStartDialog2",
                         BrainStartedSeenFlag = "Seen_DailyBrainChallengeStartedDialog",
                         BrainCompletedSeenFlag = "Seen_DailyBrainChallengeCompletedDialog";

PlayerCommand CreateStartDailyBrainChallengeCommand(int minutes);
PlayerCommand CreateLogDailyBrainChallengeTimeCommand(int seconds);
/// Call this when a new day begins.
void ResetBrainDay(LivePlayer& player);
void AddBrainCommands(CommandTable& commands);

} // namespace game
