#pragma once

#include "state/Commands.h"

namespace game {

// A goal group has many goals, of which only a few are active at a time. Examples are the daily goal and the challenges
// of the reward pass. The schedule of a group alternates between an open window and a pause. Each window is divided
// into slots, and each slot has different goals.

struct GoalSchedule {
    std::int64_t Start = 0; // start of one of the windows, in Unix seconds; the others follow from it
    /// Lengths in seconds: of a window, of the pause after it, and of each slot in the window. If `OpenSeconds` is 0,
    /// the group never has active goals.
    std::int64_t OpenSeconds = 0, PauseSeconds = 0, SlotSeconds = 0;
    /// Whether `Start` is a local time, so that a slot of one day lasts from midnight to midnight.
    bool IsLocal = false;
};
/// The next changes in a schedule, seen from a given time: the end of the current slot, the end of the current window,
/// and the start of the next window. During a pause, `WindowEnd` is in the past.
struct GoalPeriod {
    Time SlotEnd, WindowEnd, NextStart;
    /// Returns when the next goals start. This is the end of the current slot. After the last slot of a window, it is
    /// the start of the next window.
    Time NextGoalsTime() const { return SlotEnd < WindowEnd ? SlotEnd : NextStart; }
};
GoalPeriod PeriodAt(const GoalSchedule& schedule, Time now);

/// A group of goals, with its content record and its schedule.
struct GoalGroup {
    const EntityTemplate* Record = nullptr;
    std::vector<const EntityTemplate*> Members;
    GoalSchedule Schedule;

    const AchievementGroupComponent& Content() const { return Record->components().achievement_group(); }
    int Etid() const { return Record->entity_template_id(); }
};
/// Returns the groups of ordinary goals, in the order of the content. Ignores goals of seasons and events, and groups
/// without a content record.
std::vector<GoalGroup> FindGoalGroups(const IEntityTemplateProvider& templates);

/// Returns the active goals of the group, and when they are replaced. Returns null if the group is locked or has never
/// had active goals.
const AchievementGroupState* FindGroupState(const Player& player, int groupEtid);
/// Returns the active goals of a group, in order; skips those no longer in the content.
std::vector<const EntityTemplate*> ActiveGoalsIn(const LivePlayer& player, int groupEtid);

/// Chooses `count` random goals that are not active, or fewer if there are not enough. Prefers goals that were not
/// active recently. Skips goals for which `canBeFinished` returns false.
std::vector<int> DrawGoals(LivePlayer& player, const GoalGroup& group, int count,
                           const std::function<bool(const EntityTemplate&)>& canBeFinished);

PlayerCommand CreateActivateAchievementGroupCommand(int groupEtid, const std::vector<int>& goals, Time until);
PlayerCommand CreateClearAchievementGroupCommand(int groupEtid, Time until);
PlayerCommand CreateRemoveAchievementGroupStateCommand(int groupEtid);
/// Replaces goals of the group: the first one in `remove` by the first one in `add`, and so on. Goals in `remove`
/// without a counterpart in `add` are only removed.
PlayerCommand CreateReplaceAchievementsInGroupCommand(int groupEtid, const std::vector<int>& remove,
                                                      const std::vector<int>& add);
void AddGoalGroupCommands(CommandTable& commands);

} // namespace game
