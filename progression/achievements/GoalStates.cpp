#include "progression/achievements/GoalStates.h"

#include "platform/core/Log.h"
#include "progression/achievements/Goals.h"
#include "state/Levels.h"
#include "state/PlayerActions.h"

namespace game {

namespace {

constexpr int currentVersion = 1;

template <class Payload> PlayerCommand CommandFor(int etid) {
    Payload payload;
    payload.set_achievement_etid(etid);
    return Command(std::move(payload));
}

/// Returns the index of the highest tier reached with the player's current points; -1 for none.
int ReachedTier(const LivePlayer& player, const EntityTemplate& record, Time now) {
    const GoalTrack track = TrackOf(player, record, now);
    return CountReached(track.TierPoints, track.Points) - 1;
}

AchievementState* FindMutableState(LivePlayer& player, int etid) {
    auto& states = *player.record.mutable_achievement_states();
    const auto state = states.find(etid);
    return state == states.end() ? nullptr : &state->second;
}

} // namespace

const AchievementState* FindGoalState(const Player& player, int etid) {
    const auto found = player.achievement_states().find(etid);
    return found == player.achievement_states().end() ? nullptr : &found->second;
}

void ResetGoalState(AchievementState& state) {
    state.set_score(0);
    state.set_tier_index(0);
    state.set_notif_tier_index(-1);
    state.set_last_claimed_tier_index(-1);
    state.set_next_claimable_tier_index(-1);
    state.clear_locked_in_tier_goals();
}

AchievementState& EnsureGoalState(LivePlayer& player, int etid, Time now) {
    if (AchievementState* existing = FindMutableState(player, etid)) return *existing;
    AchievementState& newState = (*player.record.mutable_achievement_states())[etid];
    newState.set_version(currentVersion);
    *newState.mutable_created_at() = ToTimestamp(now);
    newState.set_player_level_when_created(PlayerLevel(player.record));
    ResetGoalState(newState);
    return newState;
}

void LockGoal(LivePlayer& player, const EntityTemplate& record, Time now) {
    if (!record.components().achievement().lock_tier_goals()) return;
    AchievementState& state = EnsureGoalState(player, record.entity_template_id(), now);
    const int tier = state.next_claimable_tier_index() + 1;
    if (const auto choice = ChooseGoal(player, record, tier, now))
        (*state.mutable_locked_in_tier_goals())[tier] = *choice;
}

bool IsNewGoal(const LivePlayer& player, const EntityTemplate& record, Time now) {
    const AchievementState* state = FindGoalState(player, record.entity_template_id());
    return state && state->has_created_at() && record.components().achievement().is_new() &&
           state->player_level_when_created() > 1 && !TrackOf(player, record, now).IsComplete() &&
           now - ToTime(state->created_at()) < std::chrono::days(7);
}

std::string SeenFlagOf(const LivePlayer& player, int etid) {
    return player.Templates().GetEntityTemplateName(etid) + "_seen";
}

// --- Commands

PlayerCommand CreateCreateAchievementStateCommand(int etid) { return CommandFor<CreateAchievementStateCommand>(etid); }
PlayerCommand CreateResetAchievementScoreCommand(int etid) { return CommandFor<ResetAchievementScoreCommand>(etid); }
PlayerCommand CreateAchievementNotificationSeenCommand(int etid) {
    return CommandFor<AchievementNotificationSeenCommand>(etid);
}
PlayerCommand CreateUpdateAchievementStateVersionCommand(int etid) {
    return CommandFor<UpdateAchievementStateVersionCommand>(etid);
}
PlayerCommand CreateFixAchievementStateCommand(int etid, GoalFault fault) {
    FixAchievementStateCommand payload;
    payload.set_achievement_etid(etid);
    payload.set_case_(int(fault));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const CreateAchievementStateCommand& command, CommandScope& scope) {
    logger.Info("Executing CreateAchievementState command.");
    EnsureGoalState(scope.player, command.achievement_etid(), scope.now);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ResetAchievementScoreCommand& command, CommandScope& scope) {
    logger.Info("Executing ResetAchievementScore command.");
    EnsureGoalState(scope.player, command.achievement_etid(), scope.now).set_score(0);
    AchievementScoreResetModelEvent event;
    event.set_achievement_etid(command.achievement_etid());
    scope.player.Raise(std::move(event));
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const AchievementNotificationSeenCommand& command, CommandScope& scope) {
    logger.Info("Executing AchievementNotificationSeen command.");
    if (AchievementState* state = FindMutableState(scope.player, command.achievement_etid()))
        state->set_notif_tier_index(state->next_claimable_tier_index());
    return OkResult();
}

GoalFault FindGoalFault(const LivePlayer& player, int etid, Time now) {
    const AchievementState* state = FindGoalState(player, etid);
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(etid);
    // Ignores goals that are no longer in the content.
    if (!state || !record || !record->components().has_achievement()) return GoalFault::None;
    if (state->last_claimed_tier_index() >= state->tier_index()) return GoalFault::ClaimedBeyondTier;
    const auto& content = record->components().achievement();
    // If a goal's points are reset or its thresholds change, a high tier with few points is not a fault.
    const bool followsPoints =
        content.score_reset_criteria_case() == AchievementComponent::SCORE_RESET_CRITERIA_NOT_SET &&
        !content.tier_reset() && !content.recycle_tiers() && !IsAdjustedToPlayer(*record);
    if (followsPoints && state->next_claimable_tier_index() > ReachedTier(player, *record, now))
        return GoalFault::ReachedBeyondPoints;
    return GoalFault::None;
}

PlayerCommandResult ExecuteCommand(const FixAchievementStateCommand& command, CommandScope& scope) {
    logger.Info("Executing FixAchievementState command.");
    AchievementState* state = FindMutableState(scope.player, command.achievement_etid());
    const auto* record = scope.player.Templates().GetEntityTemplateById(command.achievement_etid());
    const GoalFault fault = GoalFault(command.case_());
    if (!state || !record || (fault != GoalFault::ClaimedBeyondTier && fault != GoalFault::ReachedBeyondPoints))
        return OkResult();
    if (fault == GoalFault::ClaimedBeyondTier) state->set_last_claimed_tier_index(state->tier_index() - 1);
    const int reached = ReachedTier(scope.player, *record, scope.now);
    state->set_next_claimable_tier_index(reached);
    state->set_notif_tier_index(reached);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const UpdateAchievementStateVersionCommand& command, CommandScope& scope) {
    logger.Info("Executing UpdateAchievementStateVersion command.");
    const int etid = command.achievement_etid();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return OkResult();
    AchievementState& state = EnsureGoalState(scope.player, etid, scope.now);
    if (state.version() >= currentVersion) return OkResult();
    state.set_last_claimed_tier_index(state.tier_index() - 1);
    state.set_next_claimable_tier_index(ReachedTier(scope.player, *record, scope.now));
    state.set_version(currentVersion);
    return OkResult();
}

void AddGoalStateCommands(CommandTable& commands) {
    commands.Add<CreateAchievementStateCommand>();
    MarkAutomatic<CreateAchievementStateCommand>();
    commands.Add<ResetAchievementScoreCommand>();
    commands.Add<AchievementNotificationSeenCommand>(SavePolicy::Deferred);
    commands.Add<FixAchievementStateCommand>();
    commands.Add<UpdateAchievementStateVersionCommand>();
}

} // namespace game
