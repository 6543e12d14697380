#pragma once

#include "state/Commands.h"

namespace game {

// Groups of goals, of which a few are up at a time: the goal of the day, the challenges of the pass. Each period has an
// open window, cut into slots with other goals, and a pause.

struct GoalSchedule {
    std::int64_t Start = 0;                     // Unix seconds, of any window
    std::int64_t Open = 0, Pause = 0, Slot = 0; // seconds; a group that is never open draws nothing
};
/// Where a moment lies in it.
struct GoalPeriod {
    Time SlotEnd, WindowEnd, NextStart;
    /// When other goals come: within the window, else with the next one.
    Time NextGoals() const { return SlotEnd < WindowEnd ? SlotEnd : NextStart; }
};
GoalPeriod PeriodAt(const GoalSchedule& schedule, Time now);

/// A group as the content has it. Live events may set another schedule.
struct GoalGroup {
    const EntityTemplate* Record = nullptr;
    std::vector<const EntityTemplate*> Members;
    GoalSchedule Schedule;

    const AchievementGroupComponent& Content() const { return Record->components().achievement_group(); }
    int Etid() const { return Record->entity_template_id(); }
};
/// The groups that members name, in the order of the content. A record that is gone makes no group.
std::vector<GoalGroup> FindGoalGroups(const IEntityTemplateProvider& templates);

/// Null before its goals were drawn for the first time, and while it is locked.
const AchievementGroupState* FindGroupState(const Player& player, int groupEtid);
/// What is up now, in its order; those that content no longer has are left out.
std::vector<const EntityTemplate*> GoalsUpIn(const LivePlayer& player, int groupEtid);

/// Draws so many goals that are not up yet; first among those that were not up for long. Fewer where there are none
/// left. `canBeDone` leaves out what the player could not finish.
std::vector<int> DrawGoals(LivePlayer& player, const GoalGroup& group, int count,
                           const std::function<bool(const EntityTemplate&)>& canBeDone);

PlayerCommand CreateActivateAchievementGroupCommand(int groupEtid, const std::vector<int>& goals, Time until);
PlayerCommand CreateClearAchievementGroupCommand(int groupEtid, Time until);
PlayerCommand CreateRemoveAchievementGroupStateCommand(int groupEtid);
/// New ones take the places of the old, one by one; who is not replaced is gone.
PlayerCommand CreateReplaceAchievementsInGroupCommand(int groupEtid, const std::vector<int>& remove,
                                                      const std::vector<int>& add);
void AddGoalGroupCommands(CommandTable& commands);

} // namespace game
