#include "progression/tasks/Tasks.h"

#include "app/util/Lists.h"
#include "content/EntityTemplateProvider.h"
#include "platform/core/Log.h"
#include "state/Grants.h"
#include "state/Levels.h"
#include "state/Resources.h"
#include "state/Tuning.h"

namespace game {

using client::Contains;

namespace {

const TaskComponent& TaskOf(const LivePlayer& player, int etid) {
    const auto* task = FindComponent<TaskComponent>(player, etid);
    return task ? *task : TaskComponent::default_instance();
}

/// Returns the resources that a task costs, each with its total amount.
std::map<int, int> NeededItems(const LivePlayer& player, const TaskComponent& task) {
    std::map<int, int> needed;
    for (const auto& item : task.required_items())
        if (FindComponent<ResourceComponent>(player, item.item_etid())) needed[item.item_etid()] += item.amount();
    return needed;
}

std::vector<const EntityTemplate*> AllTasks(const LivePlayer& player) {
    return player.Templates().GetEntityTemplatesByTag(Task);
}

bool HasLevel(const LivePlayer& player, const TaskComponent& task) {
    return task.required_level() <= 0 || PlayerLevel(player.record) >= task.required_level();
}

bool HasItems(const LivePlayer& player, const TaskComponent& task, Time now) {
    return std::ranges::all_of(NeededItems(player, task), [&](const auto& item) {
        return GetResourceValue(player, item.first, now) >= item.second;
    });
}

const std::string& GroupOf(const LivePlayer& player, int worldEtid) {
    const auto* world = FindComponent<TaskWorldComponent>(player, worldEtid);
    return world ? world->task_group_id() : TaskWorldComponent::default_instance().task_group_id();
}

} // namespace

bool IsTaskComplete(const Player& player, int taskEtid) { return Contains(player.completed_tasks(), taskEtid); }

bool IsTaskActive(const LivePlayer& player, int taskEtid) {
    const Player& record = player.record;
    return !IsTaskComplete(record, taskEtid) &&
           std::ranges::all_of(TaskOf(player, taskEtid).required_completed_tasks(),
                               [&](int requiredTask) { return IsTaskComplete(record, requiredTask); });
}

bool CanTaskBeCompleted(const LivePlayer& player, int taskEtid, Time now) {
    const auto& task = TaskOf(player, taskEtid);
    return IsTaskActive(player, taskEtid) && HasLevel(player, task) && HasItems(player, task, now);
}

TaskIds GetAllTasksInGroup(const LivePlayer& player, const std::string& groupId) {
    TaskIds found;
    for (const auto* task : AllTasks(player))
        if (TaskOf(player, task->entity_template_id()).group_id() == groupId)
            found.push_back(task->entity_template_id());
    return found;
}

TaskIds GetActiveTasksInGroup(const LivePlayer& player, const std::string& groupId) {
    auto found = GetAllTasksInGroup(player, groupId);
    std::erase_if(found, [&](int task) { return !IsTaskActive(player, task); });
    return found;
}

TaskIds GetTaskChain(const LivePlayer& player, int taskEtid) {
    TaskIds chain{taskEtid}; // if the content contains a cycle, the loops end at a task that is already in the chain
    while (true) {
        const auto& requiredTasks = TaskOf(player, chain.front()).required_completed_tasks();
        if (requiredTasks.empty() || Contains(chain, requiredTasks[0])) break;
        chain.insert(chain.begin(), requiredTasks[0]);
    }
    const auto allTasks = AllTasks(player);
    while (true) {
        const auto nextTask = std::ranges::find_if(allTasks, [&](const auto* task) {
            return Contains(TaskOf(player, task->entity_template_id()).required_completed_tasks(), chain.back());
        });
        if (nextTask == allTasks.end() || Contains(chain, (*nextTask)->entity_template_id())) break;
        chain.push_back((*nextTask)->entity_template_id());
    }
    return chain;
}

std::vector<TaskIds> GetTaskChains(const LivePlayer& player, const std::string& groupId) {
    std::vector<TaskIds> chains;
    for (const int task : GetAllTasksInGroup(player, groupId))
        if (!std::ranges::any_of(chains, [&](const auto& chain) { return Contains(chain, task); }))
            chains.push_back(GetTaskChain(player, task));
    return chains;
}

const DecorationWorldTuning* GetCurrentWorld(const LivePlayer& player) {
    const auto& worlds = Tuning(player).decoration_world_sequence();
    if (worlds.empty()) return nullptr;
    return &worlds[std::min(player.record.completed_decoration_worlds_size(), worlds.size() - 1)];
}

bool IsWorldComplete(const Player& player, int worldEtid) {
    return Contains(player.completed_decoration_worlds(), worldEtid);
}

PlayerCommand CreateCompleteTaskCommand(int taskEtid, bool force) {
    CompleteTaskCommand payload;
    payload.set_task_etid(taskEtid);
    payload.set_force(force);
    return Command(payload);
}
PlayerCommand CreateDecorationWorldCompletedCommand(int worldEtid) {
    DecorationWorldCompletedCommand payload;
    payload.set_task_world_etid(worldEtid);
    return Command(payload);
}

PlayerCommandResult ExecuteCommand(const CompleteTaskCommand& command, CommandScope& scope) {
    logger.Info("Executing CompleteTask command.");
    LivePlayer& player = scope.player;
    const auto& task = TaskOf(player, command.task_etid());
    if (IsTaskComplete(player.record, command.task_etid())) return OkResult();
    if (!command.force()) {
        if (!HasLevel(player, task)) return ErrorResult("Player does not have the required level to complete the task");
        if (!HasItems(player, task, scope.now)) return ErrorResult("Player does not have what the task needs");
        for (const auto& [item, amount] : NeededItems(player, task))
            GrantResource(player, item, -amount, scope.now, scope.CreateContext(GrantContextType::Task));
    }
    player.record.add_completed_tasks(command.task_etid());
    ProcessGrants(player, task.completion_rewards(), scope.now, scope.CreateContext(GrantContextType::Task));
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const DecorationWorldCompletedCommand& command, CommandScope& scope) {
    logger.Info("Executing DecorationWorldCompleted command.");
    LivePlayer& player = scope.player;
    const int world = command.task_world_etid();
    if (IsWorldComplete(player.record, world) || !GetActiveTasksInGroup(player, GroupOf(player, world)).empty())
        return OkResult();
    player.record.add_completed_decoration_worlds(world);
    GenericGrantsCommandResult result;
    for (const auto& tuning : Tuning(player).decoration_world_sequence())
        if (tuning.task_world_etid() == world)
            for (const auto& grant : ProcessGrants(player, tuning.completion_rewards(), scope.now,
                                                   scope.CreateContext(GrantContextType::Decoration))
                                         .AllGrants)
                *result.add_grants() = grant;
    return OkResult(std::move(result));
}

void AddTaskCommands(CommandTable& commands) {
    commands.Add<CompleteTaskCommand>();
    commands.Add<DecorationWorldCompletedCommand>();
}

} // namespace game
