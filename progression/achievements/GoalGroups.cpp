#include "progression/achievements/GoalGroups.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "progression/achievements/GoalStates.h"
#include "state/PlayerActions.h"
#include "state/RandomManager.h"

namespace game {

namespace {

std::int64_t FloorDivide(std::int64_t value, std::int64_t divisor) { return value / divisor - (value % divisor < 0); }

AchievementGroupState& StateOf(CommandScope& scope, int groupEtid) {
    return (*scope.player.record.mutable_achievement_group_states())[groupEtid];
}

/// Resets the progress of the goals and marks them as unseen.
void StartGoals(CommandScope& scope, const google::protobuf::RepeatedField<int>& goals) {
    for (const int etid : goals) {
        const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
        if (!record) continue;
        AchievementState& state = EnsureGoalState(scope.player, etid, scope.now);
        ResetGoalState(state);
        LockGoal(scope.player, *record, scope.now);
        (*scope.player.record.mutable_flags())[SeenFlagOf(scope.player, etid)] = 0;
        // A goal that counts days begins with 1, since the day on which the goal becomes active counts too.
        if (record->components().achievement().score_action().type() == OpenAppNewDay) state.set_score(1);
    }
}

bool WasActiveRecently(const AchievementGroupState& state, int etid, int rounds) {
    const auto lastSeen = state.last_seen_counter().find(etid);
    return lastSeen != state.last_seen_counter().end() && lastSeen->second < rounds;
}

void CountRound(AchievementGroupState& state) {
    for (auto& [etid, rounds] : *state.mutable_last_seen_counter()) ++rounds;
}

} // namespace

GoalPeriod PeriodAt(const GoalSchedule& schedule, Time now) {
    const auto toTime = [&](std::int64_t seconds) {
        const Time time = platform::FromUnixTime(seconds);
        return schedule.IsLocal ? platform::FromLocalTime(time) : time;
    };
    const std::int64_t seconds =
        std::int64_t(std::floor(platform::ToUnixTime(schedule.IsLocal ? platform::ToLocalTime(now) : now)));
    const std::int64_t period = std::max<std::int64_t>(1, schedule.OpenSeconds + schedule.PauseSeconds);
    const std::int64_t start = schedule.Start + FloorDivide(seconds - schedule.Start, period) * period;
    const std::int64_t slot = std::max<std::int64_t>(1, schedule.SlotSeconds);
    return {.SlotEnd = toTime(start + ((seconds - start) / slot + 1) * slot),
            .WindowEnd = toTime(start + schedule.OpenSeconds),
            .NextStart = toTime(start + period)};
}

std::vector<GoalGroup> FindGoalGroups(const IEntityTemplateProvider& templates) {
    std::vector<GoalGroup> groups;
    for (const auto* goal : templates.GetEntityTemplatesByTag(Achievement)) {
        const auto& components = goal->components();
        const int etid = components.achievement().achievement_group_etid();
        if (!etid || components.has_seasonal_achievement() || components.has_collection_event() ||
            components.has_travel_world() || components.achievement().type() == RaceMode)
            continue;
        auto group = std::ranges::find(groups, etid, &GoalGroup::Etid);
        if (group == groups.end()) {
            const auto* record = templates.GetEntityTemplateById(etid);
            if (!record || !record->components().has_achievement_group()) continue;
            const auto& content = record->components().achievement_group();
            groups.push_back({record,
                              {},
                              {content.start_timestamp(), content.group_duration(), content.group_cooldown(),
                               content.achievement_duration(), etid == KnownETs::AchievementGroupDaily}});
            group = groups.end() - 1;
        }
        group->Members.push_back(goal);
    }
    return groups;
}

const AchievementGroupState* FindGroupState(const Player& player, int groupEtid) {
    const auto found = player.achievement_group_states().find(groupEtid);
    return found == player.achievement_group_states().end() ? nullptr : &found->second;
}

std::vector<const EntityTemplate*> ActiveGoalsIn(const LivePlayer& player, int groupEtid) {
    std::vector<const EntityTemplate*> goals;
    const auto* state = FindGroupState(player, groupEtid);
    const auto add = [&](int etid) {
        const auto* goal = etid ? player.Templates().GetEntityTemplateById(etid) : nullptr;
        if (goal && goal->components().has_achievement()) goals.push_back(goal);
    };
    if (state) add(state->active_achievement_etid());
    if (state) std::ranges::for_each(state->active_achievement_etids(), add);
    return goals;
}

std::vector<int> DrawGoals(LivePlayer& player, const GoalGroup& group, int count,
                           const std::function<bool(const EntityTemplate&)>& canBeFinished) {
    std::vector<int> notRecent, recent;
    const auto* state = FindGroupState(player.record, group.Etid());
    for (const auto* goal : group.Members) {
        const int etid = goal->entity_template_id();
        if (!canBeFinished(*goal) || (state && client::Contains(state->active_achievement_etids(), etid))) continue;
        (state && WasActiveRecently(*state, etid, group.Content().min_repeat_count()) ? recent : notRecent)
            .push_back(etid);
    }
    std::vector<int> drawn;
    while (int(drawn.size()) < count && (!notRecent.empty() || !recent.empty())) {
        // Chooses a recently active goal only if there are no others.
        auto& pool = notRecent.empty() ? recent : notRecent;
        const int pick = player.Get<RandomManager>().RollExclusive(0, int(pool.size()));
        drawn.push_back(pool[std::size_t(pick)]);
        pool.erase(pool.begin() + pick);
    }
    return drawn;
}

// --- Commands

PlayerCommand CreateActivateAchievementGroupCommand(int groupEtid, const std::vector<int>& goals, Time until) {
    ActivateAchievementGroupCommand payload;
    payload.set_achievement_group_etid(groupEtid);
    payload.mutable_achievement_etids()->Assign(goals.begin(), goals.end());
    payload.set_refresh_timestamp(std::int64_t(platform::ToUnixTime(until)));
    return Command(std::move(payload));
}
PlayerCommand CreateClearAchievementGroupCommand(int groupEtid, Time until) {
    ClearAchievementGroupCommand payload;
    payload.set_achievement_group_etid(groupEtid);
    payload.set_refresh_timestamp(std::int64_t(platform::ToUnixTime(until)));
    return Command(std::move(payload));
}
PlayerCommand CreateRemoveAchievementGroupStateCommand(int groupEtid) {
    RemoveAchievementGroupStateCommand payload;
    payload.set_achievement_group_etid(groupEtid);
    return Command(std::move(payload));
}
PlayerCommand CreateReplaceAchievementsInGroupCommand(int groupEtid, const std::vector<int>& remove,
                                                      const std::vector<int>& add) {
    ReplaceAchievementsInGroupCommand payload;
    payload.set_achievement_group_etid(groupEtid);
    payload.mutable_remove_achievement_etids()->Assign(remove.begin(), remove.end());
    payload.mutable_add_achievement_etids()->Assign(add.begin(), add.end());
    return Command(std::move(payload));
}

static void SetGoals(AchievementGroupState& state, const google::protobuf::RepeatedField<int>& goals,
                     std::int64_t until) {
    state.set_active_achievement_etid(0);
    *state.mutable_active_achievement_etids() = goals;
    *state.mutable_refresh_timestamp() = ToTimestamp(platform::FromUnixTime(until));
}

PlayerCommandResult ExecuteCommand(const ActivateAchievementGroupCommand& command, CommandScope& scope) {
    logger.Info("Executing ActivateAchievementGroup command.");
    AchievementGroupState& state = StateOf(scope, command.achievement_group_etid());
    // Keeps the goals that are already active in this period, since the player may have earned points for them.
    if (!state.active_achievement_etids().empty() && state.refresh_timestamp().seconds() == command.refresh_timestamp())
        return OkResult();
    SetGoals(state, command.achievement_etids(), command.refresh_timestamp());
    StartGoals(scope, command.achievement_etids());
    for (const int etid : command.achievement_etids()) (*state.mutable_last_seen_counter())[etid] = -1;
    CountRound(state);
    scope.player.Raise(GroupAchievementActivatedModelEvent());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClearAchievementGroupCommand& command, CommandScope& scope) {
    logger.Info("Executing ClearAchievementGroup command.");
    SetGoals(StateOf(scope, command.achievement_group_etid()), {}, command.refresh_timestamp());
    scope.player.Raise(GroupAchievementClearedModelEvent());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const RemoveAchievementGroupStateCommand& command, CommandScope& scope) {
    logger.Info("Executing RemoveAchievementGroupState command.");
    scope.player.record.mutable_achievement_group_states()->erase(command.achievement_group_etid());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ReplaceAchievementsInGroupCommand& command, CommandScope& scope) {
    logger.Info("Executing ReplaceAchievementsInGroup command.");
    AchievementGroupState& state = StateOf(scope, command.achievement_group_etid());
    StartGoals(scope, command.add_achievement_etids());
    const auto& removed = command.remove_achievement_etids();
    std::vector<int> active(state.active_achievement_etids().begin(), state.active_achievement_etids().end());
    for (int i = 0; i < command.add_achievement_etids_size(); ++i) {
        const int etid = command.add_achievement_etids(i);
        const auto position = i < removed.size() ? std::ranges::find(active, removed[i]) : active.end();
        active.insert(position, etid);
        (*state.mutable_last_seen_counter())[etid] = -1;
    }
    for (const int etid : removed) {
        if (const auto position = std::ranges::find(active, etid); position != active.end()) active.erase(position);
        (*state.mutable_last_seen_counter())[etid] = 0;
    }
    state.mutable_active_achievement_etids()->Assign(active.begin(), active.end());
    CountRound(state);
    return OkResult();
}

void AddGoalGroupCommands(CommandTable& commands) {
    commands.Add<ActivateAchievementGroupCommand>();
    MarkAutomatic<ActivateAchievementGroupCommand>();
    commands.Add<ClearAchievementGroupCommand>();
    commands.Add<RemoveAchievementGroupStateCommand>();
    commands.Add<ReplaceAchievementsInGroupCommand>();
}

} // namespace game
