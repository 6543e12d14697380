#pragma once

#include "state/Commands.h"

namespace game {

// The saved state of each goal: its points, the tiers reached and the tiers claimed.

/// Returns the saved state of a goal; null if the goal has none yet.
const AchievementState* FindGoalState(const Player& player, int etid);
/// Returns the goal's state, created if necessary.
AchievementState& EnsureGoalState(LivePlayer& player, int etid, Time now);
/// Resets the progress. Keeps the time at which the state was created.
void ResetGoalState(AchievementState& state);
/// For achievements that lock their goals: saves which of several alternative goals the player has for the next tier,
/// so that it does not change later.
void LockGoal(LivePlayer& player, const EntityTemplate& achievement, Time now);

bool IsNewGoal(const LivePlayer& player, const EntityTemplate& achievement, Time now);

/// Returns the name of the flag that is set when the player has seen the goal.
std::string SeenFlagOf(const LivePlayer& player, int etid);

PlayerCommand CreateCreateAchievementStateCommand(int etid);
PlayerCommand CreateResetAchievementScoreCommand(int etid);
/// Records that the player was notified of a reward to claim.
PlayerCommand CreateAchievementNotificationSeenCommand(int etid);
PlayerCommand CreateUpdateAchievementStateVersionCommand(int etid);
/// Contradictions in a goal's saved state, for example after an update of the content. Either the player has claimed a
/// tier that is not reached, or has reached a tier without enough points.
enum class GoalFault { None, ClaimedBeyondTier, ReachedBeyondPoints };
GoalFault FindGoalFault(const LivePlayer& player, int etid, Time now);
PlayerCommand CreateFixAchievementStateCommand(int etid, GoalFault fault);
void AddGoalStateCommands(CommandTable& commands);

} // namespace game
