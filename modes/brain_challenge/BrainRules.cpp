#include "modes/brain_challenge/BrainRules.h"

#include "app/ExperimentNames.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerStats.h"
#include "state/Requirements.h"

namespace game {

namespace {
int GoalSeconds(const DailyBrainChallengeState& state) { return state.selected_goal_minutes() * 60; }
} // namespace

const DailyBrainChallengeComponent& BrainTuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<DailyBrainChallengeComponent>(player, KnownETs::FeatureDailyBrainChallenge);
    return tuning ? *tuning : DailyBrainChallengeComponent::default_instance();
}

bool IsBrainChallengeUnlocked(const LivePlayer& player, Time now) {
    if (!CheckFeature(player, KnownETs::FeatureDailyBrainChallenge, now)) return false;
    const int variant = GetExperimentVariant(player, client::ExperimentNames::DailyBrainChallenge);
    if (variant == 1) return CountStartedMatches(player) > Newcomer::MatchesWithoutAdsOrPowerUps;
    return variant != 2 || player.record.turns_completed() > 4;
}

bool IsBrainTodayComplete(const DailyBrainChallengeState& state) {
    return state.today_completed() || (HasStartedBrain(state) && state.logged_seconds() >= GoalSeconds(state));
}

int BrainSecondsLeft(const DailyBrainChallengeState& state) {
    return std::max(GoalSeconds(state) - state.logged_seconds(), 0);
}

int CountEarlierBrainDays(const LivePlayer& player) {
    const auto& state = player.record.daily_brain_challenge_state();
    return BrainTuning(player).num_days() * (state.challenges_completed() - state.challenge_completed());
}

std::vector<Grant> BrainRewards(const LivePlayer& player) {
    std::vector<Grant> rewards;
    const auto& state = player.record.daily_brain_challenge_state();
    for (const int etid : {KnownETs::GrantsBrainDay, KnownETs::GrantsBrainChallenge})
        if (const auto* list = FindComponent<GrantListComponent>(player, etid);
            list && (etid == KnownETs::GrantsBrainChallenge ? state.challenge_completed() : state.today_completed()))
            rewards.insert(rewards.end(), list->grants().begin(), list->grants().end());
    return rewards;
}

PlayerCommand CreateStartDailyBrainChallengeCommand(int minutes) {
    StartDailyBrainChallengeCommand payload;
    payload.set_minutes(minutes);
    return Command(std::move(payload));
}
PlayerCommand CreateLogDailyBrainChallengeTimeCommand(int seconds) {
    LogDailyBrainChallengeTimeCommand payload;
    payload.set_seconds(seconds);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const StartDailyBrainChallengeCommand& command, CommandScope& scope) {
    auto& state = *scope.player.record.mutable_daily_brain_challenge_state();
    state.set_selected_goal_minutes(command.minutes());
    state.set_last_selected_goal_minutes(command.minutes());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogDailyBrainChallengeTimeCommand& command, CommandScope& scope) {
    auto& state = *scope.player.record.mutable_daily_brain_challenge_state();
    if (state.today_completed()) return OkResult();
    state.set_logged_seconds(state.logged_seconds() + command.seconds());
    if (state.logged_seconds() < GoalSeconds(state)) return OkResult();
    state.set_today_completed(true);
    state.set_days_completed(state.days_completed() + 1);
    if (state.days_completed() >= BrainTuning(scope.player).num_days()) {
        state.set_challenge_completed(true);
        state.set_challenges_completed(state.challenges_completed() + 1);
    }
    const auto rewards = BrainRewards(scope.player);
    ProcessGrants(scope.player, {rewards.begin(), rewards.end()}, scope.now,
                  scope.CreateContext(GrantContextType::Reward));
    return OkResult();
}

void ResetBrainDay(LivePlayer& player) {
    auto& state = *player.record.mutable_daily_brain_challenge_state();
    auto& flags = *player.record.mutable_flags();
    state.set_logged_seconds(0);
    state.set_today_completed(false);
    if (state.challenge_completed()) {
        state.set_challenge_completed(false);
        state.set_selected_goal_minutes(0);
        state.set_days_completed(0);
        flags.erase(BrainStartSeenFlag);
    }
    flags.erase(BrainStartedSeenFlag);
    flags.erase(BrainCompletedSeenFlag);
}

void AddBrainCommands(CommandTable& commands) {
    commands.Add<LogDailyBrainChallengeTimeCommand>();
    commands.Add<StartDailyBrainChallengeCommand>();
}

} // namespace game
