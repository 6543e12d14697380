#pragma once

#include "state/Commands.h"

namespace game {

// Groups of goals, of which a few are active at a time: the daily goal, the challenges of the reward pass. Each period
// has an open window, divided into slots with different goals, and a pause.

struct GoalSchedule {
    std::int64_t Start = 0; // Unix seconds: the start of any window
    std::int64_t OpenSeconds = 0, PauseSeconds = 0,
                 SlotSeconds = 0; // seconds; a group that is never open draws nothing
};
/// The part of a schedule around a point in time.
struct GoalPeriod {
    Time SlotEnd, WindowEnd, NextStart;
    /// Returns when new goals start: with the next slot, else with the next window.
    Time NextGoalsTime() const { return SlotEnd < WindowEnd ? SlotEnd : NextStart; }
};
GoalPeriod PeriodAt(const GoalSchedule& schedule, Time now);

/// A group of the content. Live events may change its schedule.
struct GoalGroup {
    const EntityTemplate* Record = nullptr;
    std::vector<const EntityTemplate*> Members;
    GoalSchedule Schedule;

    const AchievementGroupComponent& Content() const { return Record->components().achievement_group(); }
    int Etid() const { return Record->entity_template_id(); }
};
/// Returns the groups that goals refer to, in the order of the content. Skips those without a record.
std::vector<GoalGroup> FindGoalGroups(const IEntityTemplateProvider& templates);

/// Returns null if the group is locked, or has not drawn any goals yet.
const AchievementGroupState* FindGroupState(const Player& player, int groupEtid);
/// Returns the active goals of a group, in order; skips those no longer in the content.
std::vector<const EntityTemplate*> ActiveGoalsIn(const LivePlayer& player, int groupEtid);

/// Draws `count` goals that are not active, or fewer if there are not enough. Prefers goals that were not active
/// recently. `canBeFinished` excludes those that the player could not finish.
std::vector<int> DrawGoals(LivePlayer& player, const GoalGroup& group, int count,
                           const std::function<bool(const EntityTemplate&)>& canBeFinished);

PlayerCommand CreateActivateAchievementGroupCommand(int groupEtid, const std::vector<int>& goals, Time until);
PlayerCommand CreateClearAchievementGroupCommand(int groupEtid, Time until);
PlayerCommand CreateRemoveAchievementGroupStateCommand(int groupEtid);
/// Replaces goals one by one. Those without a replacement are only removed.
PlayerCommand CreateReplaceAchievementsInGroupCommand(int groupEtid, const std::vector<int>& remove,
                                                      const std::vector<int>& add);
void AddGoalGroupCommands(CommandTable& commands);

} // namespace game
