#pragma once

#include "state/Commands.h"

namespace game {

// What the player's record keeps of each goal: points, what was reached, what was paid. How it moves stands in Goals.h.

/// Null for one that he has not met.
const AchievementState* FindGoalState(const Player& player, int etid);
/// Made when it is missing.
AchievementState& GoalStateOf(LivePlayer& player, int etid, Time now);
/// From the start again; when it was met first stays.
void ResetGoalState(AchievementState& state);
/// Among several goals for one tier the player keeps the one that he began with. For the tier after the last one that
/// he has reached.
void LockGoal(LivePlayer& player, const EntityTemplate& achievement, Time now);

/// One that has come for a player who knows the game already, in its first week.
bool IsNewGoal(const LivePlayer& player, const EntityTemplate& achievement, Time now);

/// The player's flag for having looked at it since it came up.
std::string SeenFlagOf(const LivePlayer& player, int etid);

PlayerCommand CreateCreateAchievementStateCommand(int etid);
PlayerCommand CreateResetAchievementScoreCommand(int etid);
/// The player was told that he can fetch something.
PlayerCommand CreateAchievementNotificationSeenCommand(int etid);
PlayerCommand CreateUpdateAchievementStateVersionCommand(int etid);
/// What may be wrong in a state that was stored.
enum class GoalFault { None, PaidBeyondTier, ReachedBeyondPoints };
GoalFault FindGoalFault(const LivePlayer& player, int etid, Time now);
PlayerCommand CreateFixAchievementStateCommand(int etid, GoalFault fault);
void AddGoalStateCommands(CommandTable& commands);

} // namespace game
