#include "progression/achievements/Goals.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/EngagementMods.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Levels.h"
#include "state/Requirements.h"
#include "ui/Loc.h"

#include <boost/algorithm/string/trim.hpp>

namespace game {

namespace {

const platform::Log logger("game.Goals");

using Component = AchievementComponent;

const Component& ContentOf(const EntityTemplate& record) { return record.components().achievement(); }

const AchievementState* FindState(const Player& player, int etid) {
    const auto found = player.achievement_states().find(etid);
    return found == player.achievement_states().end() ? nullptr : &found->second;
}

AchievementState& StateOf(LivePlayer& player, int etid, Time now) {
    auto& states = *player.record.mutable_achievement_states();
    if (const auto known = states.find(etid); known != states.end()) return known->second;
    AchievementState& fresh = states[etid];
    fresh.set_version(1);
    *fresh.mutable_created_at() = ToTimestamp(now);
    fresh.set_player_level_when_created(PlayerLevel(player.record));
    for (const auto set : {&AchievementState::set_notif_tier_index, &AchievementState::set_last_claimed_tier_index,
                           &AchievementState::set_next_claimable_tier_index})
        (fresh.*set)(-1);
    return fresh;
}

/// Amounts of goals that come and go follow how much somebody plays.
int PointsOf(const LivePlayer& player, const EntityTemplate& record, const AchievementTierGoal& goal, Time now) {
    if (ContentOf(record).achievement_group_etid() == KnownETs::AchievementGroupDaily)
        return GetValueModifiedByEngagement(player, goal.score(), KnownETs::EngagementModDailyGoals, "dau", now);
    if (record.components().has_seasonal_achievement())
        return GetValueModifiedByEngagement(player, goal.score(), KnownETs::EngagementModSeasonalAchievements,
                                            player.Templates().GetEntityTemplateName(record.entity_template_id()), now);
    return goal.score();
}

bool Passes(const AchievementScoreRequirement& asked, const ScoreValue& given, int& points) {
    const int* number = std::get_if<int>(&given.value);
    switch (asked.req_case()) {
    case AchievementScoreRequirement::kStringReq: {
        const auto* text = std::get_if<std::string>(&given.value);
        return text && boost::trim_copy(*text) == boost::trim_copy(asked.string_req().value());
    }
    case AchievementScoreRequirement::kIntReq:
        if (!number || !CheckValue(*number, asked.int_req().check_type(), asked.int_req().value())) return false;
        points = *number;
        return true;
    default: return false; // rules in code stand here
    }
}

/// What asks for several things may take its points from one of them.
struct Count {
    int Points = 0;
    std::vector<ScoreValue> Passed;
};
bool CheckAll(const google::protobuf::RepeatedPtrField<AchievementScoreRequirement>& asked, bool needsAll,
              const std::vector<ScoreValue>& values, const LivePlayer& player, Time now, Count& count) {
    bool isFine = true;
    for (const auto& one : asked) {
        if (!CheckRequirements(one.active_requirements(), player, now)) continue;
        int passed = 0, most = 0;
        for (const auto& value : values) {
            int points = 0;
            if (value.type != one.type() || !Passes(one, value, points)) continue;
            ++passed;
            most = std::max(most, points);
            count.Passed.push_back(value);
        }
        isFine = passed > 0;
        if (isFine && one.use_value_as_score()) count.Points = std::max(count.Points, most);
        if (isFine && !one.use_value_as_score() && one.use_pass_count_as_score())
            count.Points = std::max(count.Points, passed);
        if (isFine != needsAll) return isFine;
    }
    return isFine;
}

std::map<std::string, OpenGoals (*)(const LivePlayer&)>& Sources() {
    static std::map<std::string, OpenGoals (*)(const LivePlayer&)> sources;
    return sources;
}

} // namespace

const AchievementTierGoal* GoalOf(const LivePlayer& player, const EntityTemplate& record, int tier, Time now) {
    if (tier < 0 || tier >= ContentOf(record).tiers_size()) return nullptr;
    const auto& goals = ContentOf(record).tiers(tier).goals();
    if (const AchievementState* state = FindState(player.record, record.entity_template_id())) {
        const auto locked = state->locked_in_tier_goals().find(tier);
        if (locked != state->locked_in_tier_goals().end() && locked->second >= 0 && locked->second < goals.size())
            return &goals[locked->second];
    }
    const auto fit = std::ranges::find_if(
        goals, [&](const auto& goal) { return bool(CheckRequirements(goal.requirements(), player, now)); });
    return fit != goals.end() ? &*fit : goals.empty() ? nullptr : &goals[0];
}

GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& record, Time now) {
    GoalTrack track;
    for (int tier = 0; tier < ContentOf(record).tiers_size(); ++tier)
        if (const auto* goal = GoalOf(player, record, tier, now))
            track.Goals.push_back(PointsOf(player, record, *goal, now));
    if (const AchievementState* state = FindState(player.record, record.entity_template_id())) {
        track.Points = state->score();
        track.Paid = state->tier_index();
        track.Reached = std::max(state->next_claimable_tier_index() + 1, track.Paid);
    }
    return track;
}

void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer&)) { Sources()[std::move(feature)] = goals; }

OpenGoals GetOpenGoals(const LivePlayer& player) {
    OpenGoals all;
    for (const auto& [feature, goals] : Sources())
        for (const auto* goal : goals(player))
            if (!client::Contains(all, goal)) all.push_back(goal);
    return all;
}

Scored Weigh(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
             const std::vector<ScoreValue>& values, Time now) {
    Scored scored;
    for (const auto* record : goals) {
        const auto& asked = ContentOf(*record).score_action();
        if (asked.type() != action) continue;
        Count count;
        if (!CheckAll(asked.all_requirements(), true, values, player, now, count) ||
            !CheckAll(asked.any_requirements(), false, values, player, now, count))
            continue;
        const GoalTrack track = TrackOf(player, *record, now);
        if (track.Goals.empty() || track.Reached >= int(track.Goals.size())) continue;
        const int points = std::min(std::max(1, count.Points), track.Goals.back() - track.Points);
        scored.push_back({record, track.Points, points, std::move(count.Passed)});
    }
    return scored;
}

PlayerCommand CreateScoreAchievementCommand(int etid, int points) {
    ScoreAchievementCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_score(points);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ScoreAchievementCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return OkResult();
    AchievementState& state = StateOf(scope.player, etid, scope.now);
    state.set_score(state.score() + command.score());
    const GoalTrack track = TrackOf(scope.player, *record, scope.now);
    int reached = state.next_claimable_tier_index();
    while (reached + 1 < int(track.Goals.size()) && track.Goals[std::size_t(reached + 1)] <= state.score()) ++reached;
    state.set_next_claimable_tier_index(reached);
    AchievementScoredModelEvent event;
    event.set_entity_template_id(etid);
    scope.player.Raise(std::move(event));
    return OkResult();
}

PlayerCommand CreateClaimAchievementTierRewardsCommand(int etid) {
    ClaimAchievementTierRewardsCommand payload;
    payload.set_entity_template_id(etid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimAchievementTierRewardsCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    ClaimAchievementTierRewardsResult answer;
    const GoalTrack track = record ? TrackOf(scope.player, *record, scope.now) : GoalTrack();
    if (!track.HasReward()) return OkResult(std::move(answer)); // paid already
    const auto* goal = GoalOf(scope.player, *record, track.Paid, scope.now);
    const auto given =
        ProcessGrants(scope.player, goal->rewards(), scope.now, scope.Because(GrantContextType::Achievements));
    answer.mutable_grants()->Assign(given.AllGrants.begin(), given.AllGrants.end());
    AchievementState& state = StateOf(scope.player, etid, scope.now);
    state.set_last_claimed_tier_index(track.Paid);
    state.set_tier_index(track.Paid + 1);
    AchievementTierClaimedModelEvent event;
    event.set_entity_template_id(etid);
    *event.mutable_rewards() = answer.grants();
    scope.player.Raise(std::move(event));
    return OkResult(std::move(answer));
}

void AddGoalCommands(CommandTable& commands) {
    commands.Add<ScoreAchievementCommand>();
    commands.Add<ClaimAchievementTierRewardsCommand>(CommandMark::Kept);
}

} // namespace game

namespace client {

static game::Scored lastTurn;

std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal) {
    const auto moved = std::ranges::find(lastTurn, &goal, &game::ScoredAchievement::achievement);
    if (moved == lastTurn.end()) return std::nullopt;
    const auto track = game::TrackOf(*GameState::Player, goal, GameTime::Now());
    const auto next = std::ranges::upper_bound(track.Goals, moved->scoreBefore);
    const int aim = next == track.Goals.end() ? track.Goals.back() : *next;
    const auto& look = goal.components().achievement().presentation();
    TurnProgress progress{.Icon = look.icon().path(),
                          .Text = Loc::alize(look.name()),
                          .Before = std::min(moved->scoreBefore, aim),
                          .Now = std::min(moved->scoreBefore + moved->scoreInc, aim),
                          .Goal = aim};
    for (const auto& value : moved->passed) {
        progress.IsByBonusCells |= value.type == game::BounsTiles;
        if (value.type == game::CompletedWorLen) progress.WordLengths.insert(std::get<int>(value.value));
    }
    return progress;
}

platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action, std::vector<game::ScoreValue> values) {
    const game::LivePlayer& player = *GameState::Player;
    auto scored = game::Weigh(player, game::GetOpenGoals(player), action, values, GameTime::Now());
    if (action == game::SubmitTurn) lastTurn = scored;
    std::vector<game::PlayerCommand> commands;
    for (const auto& one : scored)
        commands.push_back(game::CreateScoreAchievementCommand(one.achievement->entity_template_id(), one.scoreInc));
    if (!commands.empty()) co_await EnqueueTogether(std::move(commands));
    co_return scored;
}

platform::Errand<std::vector<game::Grant>> ClaimReached(std::vector<int> etids, std::vector<game::PlayerCommand> with) {
    const game::LivePlayer& player = *GameState::Player;
    for (const int etid : etids) {
        const auto* record = player.Templates().GetEntityTemplateById(etid);
        const auto track = record ? game::TrackOf(player, *record, GameTime::Now()) : game::GoalTrack();
        for (int tier = track.Paid; tier < track.Reached; ++tier)
            with.push_back(game::CreateClaimAchievementTierRewardsCommand(etid));
    }
    std::vector<game::Grant> given;
    if (with.empty()) co_return given;
    for (const auto& answer : co_await EnqueueTogether(std::move(with)))
        for (const auto& grant : answer.claim_achievement_tier_rewards_result().grants()) given.push_back(grant);
    co_return given;
}

} // namespace client
