#pragma once

#include "state/Commands.h"

namespace game {

// A world is a picture that the player restores piece by piece. Each piece is a task with a price. A task may require
// another one, so that the tasks form chains. A complete world unlocks the next one.

using TaskIds = std::vector<int>; // entity template ids

bool IsTaskComplete(const Player& player, int taskEtid);
/// Whether the task can be done next: it is incomplete, and all tasks that it requires are complete.
bool IsTaskActive(const LivePlayer& player, int taskEtid);
/// Whether the task is active, and the player has the required level and resources.
bool CanTaskBeCompleted(const LivePlayer& player, int taskEtid, Time now);

TaskIds GetAllTasksInGroup(const LivePlayer& player, const std::string& groupId);
TaskIds GetActiveTasksInGroup(const LivePlayer& player, const std::string& groupId);
/// Returns the task's chain, from its first task to its last.
TaskIds GetTaskChain(const LivePlayer& player, int taskEtid);
/// Returns all chains of a group.
std::vector<TaskIds> GetTaskChains(const LivePlayer& player, const std::string& groupId);

/// Returns the world that the player is restoring. If all worlds are complete, returns the last one. Null if the
/// content has none.
const DecorationWorldTuning* GetCurrentWorld(const LivePlayer& player);
bool IsWorldComplete(const Player& player, int worldEtid);

/// Completes a task: takes its price and grants its rewards. With `force`, takes no price and does not check the
/// player's level.
PlayerCommand CreateCompleteTaskCommand(int taskEtid, bool force = false);
/// Grants the rewards of a world if all of its tasks are complete. Grants them only once.
PlayerCommand CreateDecorationWorldCompletedCommand(int worldEtid);
void AddTaskCommands(CommandTable& commands);

} // namespace game
