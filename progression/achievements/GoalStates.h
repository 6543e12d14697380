#pragma once

#include "state/Commands.h"

namespace game {

// The saved state of each goal: its points, and the tiers reached and paid. Goals.h has the rules.

/// Returns null if the goal has no state yet.
const AchievementState* FindGoalState(const Player& player, int etid);
/// Returns the goal's state, created if necessary.
AchievementState& GoalStateOf(LivePlayer& player, int etid, Time now);
/// Resets the progress, but not the time of creation.
void ResetGoalState(AchievementState& state);
/// Saves which of its alternative goals the next tier has, so that it does not change while the player works on it.
/// Does nothing unless the content sets `lock_tier_goals`.
void LockGoal(LivePlayer& player, const EntityTemplate& achievement, Time now);

/// Whether to mark the achievement as new: in its first week, unless the player was at level 1 when it came.
bool IsNewGoal(const LivePlayer& player, const EntityTemplate& achievement, Time now);

/// Returns the flag for whether the player has seen the goal since it became active.
std::string SeenFlagOf(const LivePlayer& player, int etid);

PlayerCommand CreateCreateAchievementStateCommand(int etid);
PlayerCommand CreateResetAchievementScoreCommand(int etid);
/// Records that the player was told of a reward to claim.
PlayerCommand CreateAchievementNotificationSeenCommand(int etid);
PlayerCommand CreateUpdateAchievementStateVersionCommand(int etid);
/// Errors that a saved state may have.
enum class GoalFault { None, PaidBeyondTier, ReachedBeyondPoints };
GoalFault FindGoalFault(const LivePlayer& player, int etid, Time now);
PlayerCommand CreateFixAchievementStateCommand(int etid, GoalFault fault);
void AddGoalStateCommands(CommandTable& commands);

} // namespace game
