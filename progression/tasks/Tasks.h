#pragma once

#include "state/Commands.h"

namespace game {

// Worlds to restore: each is a picture that the player completes piece by piece. A piece is a task with a price; tasks
// stand in chains, and a finished world opens the next one.

using TaskIds = std::vector<int>; // content records

bool IsTaskComplete(const Player& player, int taskEtid);
/// All before it are complete, and it is not.
bool IsTaskActive(const LivePlayer& player, int taskEtid);
/// Whether he has the level and the things for it, too.
bool CanTaskBeCompleted(const LivePlayer& player, int taskEtid, Time now);

TaskIds GetAllTasksInGroup(const LivePlayer& player, const std::string& groupId);
TaskIds GetActiveTasksInGroup(const LivePlayer& player, const std::string& groupId);
/// From its first to its last.
TaskIds GetTaskChain(const LivePlayer& player, int taskEtid);
/// All chains of a group.
std::vector<TaskIds> GetTaskChains(const LivePlayer& player, const std::string& groupId);

/// The one that he works on; the last one when all are finished. Null without any.
const DecorationWorldTuning* GetCurrentWorld(const LivePlayer& player);
bool IsWorldComplete(const Player& player, int worldEtid);

/// Takes what the task asks for. Sent again for a task that is complete, it succeeds and takes nothing.
PlayerCommand CreateCompleteTaskCommand(int taskEtid, bool force = false);
/// Gives the rewards of a world whose tasks are all complete, once.
PlayerCommand CreateDecorationWorldCompletedCommand(int worldEtid);
void AddTaskCommands(CommandTable& commands);

} // namespace game
