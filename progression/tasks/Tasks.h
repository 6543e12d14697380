#pragma once

#include "state/Commands.h"

namespace game {

// Worlds to restore: pictures that the player completes piece by piece. Each piece is a task with a price. Tasks form
// chains, and a complete world unlocks the next one.

using TaskIds = std::vector<int>; // entity template ids

bool IsTaskComplete(const Player& player, int taskEtid);
/// Whether the task is not complete, but all tasks that it requires are.
bool IsTaskActive(const LivePlayer& player, int taskEtid);
/// Whether the task is active, and the player has the level and the resources for it.
bool CanTaskBeCompleted(const LivePlayer& player, int taskEtid, Time now);

TaskIds GetAllTasksInGroup(const LivePlayer& player, const std::string& groupId);
TaskIds GetActiveTasksInGroup(const LivePlayer& player, const std::string& groupId);
/// Returns the task's chain, from its first task to its last.
TaskIds GetTaskChain(const LivePlayer& player, int taskEtid);
/// Returns all chains of a group.
std::vector<TaskIds> GetTaskChains(const LivePlayer& player, const std::string& groupId);

/// Returns the player's current world; the last one if all are complete. Null if there are none.
const DecorationWorldTuning* GetCurrentWorld(const LivePlayer& player);
bool IsWorldComplete(const Player& player, int worldEtid);

/// Takes the price of a task and completes it. If the task is complete already, succeeds and takes nothing.
PlayerCommand CreateCompleteTaskCommand(int taskEtid, bool force = false);
/// Grants the rewards of a world, once, if all its tasks are complete.
PlayerCommand CreateDecorationWorldCompletedCommand(int worldEtid);
void AddTaskCommands(CommandTable& commands);

} // namespace game
