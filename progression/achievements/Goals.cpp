#include "progression/achievements/Goals.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "progression/achievements/GoalStates.h"
#include "progression/achievements/RewardTrack.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/leagues/LeagueManager.h"
#include "services/social/SocialManager.h"
#include "state/EngagementMods.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerActions.h"
#include "state/PuzzleDates.h"
#include "state/Requirements.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/FlyUpText.h"

#include <boost/algorithm/string/trim.hpp>

namespace game {

namespace {

using Component = AchievementComponent;

const Component& ContentOf(const EntityTemplate& record) { return record.components().achievement(); }

bool IsDailyGoal(const EntityTemplate& record) {
    return ContentOf(record).type() != RaceMode &&
           ContentOf(record).achievement_group_etid() == KnownETs::AchievementGroupDaily;
}

/// Returns the id of the rules that adapt the goal to how much the player plays; 0 if there are none.
int EngagementModEtidOf(const EntityTemplate& record) {
    const auto& components = record.components();
    if (components.has_seasonal_achievement()) return KnownETs::EngagementModSeasonalAchievements;
    if (components.has_collection_event()) return KnownETs::EngagementModCollectionEvent;
    if (components.has_travel_world()) return KnownETs::EngagementModTravelWorld;
    return IsDailyGoal(record) ? KnownETs::EngagementModDailyGoals : 0;
}

/// Whether the goal's points have expired. They expire at `reset_at`, which moves forward each time the player scores.
bool HasScoreExpired(const Component& content, const AchievementState& state, Time now) {
    return content.has_end_of_day() && state.has_reset_at() &&
           IsOver(ToTime(state.reset_at()), std::chrono::days(content.end_of_day().day_offset() + 2), now);
}

/// Logs an error in the content. Reports each goal and tier only once, since the error is found again in every frame.
void ReportOnce(const LivePlayer& player, const EntityTemplate& record, int tier, const char* fault) {
    static std::set<std::pair<int, int>> reported;
    const int etid = record.entity_template_id();
    if (reported.emplace(etid, tier).second)
        logger.Error("{}", fmt::format(fmt::runtime(fault), tier, player.Templates().GetEntityTemplateName(etid)));
}

} // namespace

bool IsAdjustedToPlayer(const EntityTemplate& record) { return EngagementModEtidOf(record) != 0; }

int GoalPoints(const LivePlayer& player, const EntityTemplate& record, const AchievementTierGoal& goal, Time now) {
    const int engagementModEtid = EngagementModEtidOf(record);
    if (!engagementModEtid) return goal.score();
    const bool isShared = engagementModEtid == KnownETs::EngagementModDailyGoals;
    return GetValueModifiedByEngagement(
        player, goal.score(), engagementModEtid,
        isShared ? "dau" : player.Templates().GetEntityTemplateName(record.entity_template_id()), now);
}

std::string GoalCategory(const EntityTemplate& record) {
    if (record.components().has_seasonal_achievement()) return "seasonal";
    if (record.components().has_collection_event()) return "collection";
    if (record.components().has_travel_world()) return "travel_world";
    if (IsDailyGoal(record)) return "daily";
    return ContentOf(record).type() == RewardPass ? "reward_pass" : "classic";
}

std::optional<int> ChooseGoal(const LivePlayer& player, const EntityTemplate& record, int tier, Time now) {
    if (tier < 0 || tier >= ContentOf(record).tiers_size()) return std::nullopt;
    const auto& goals = ContentOf(record).tiers(tier).goals();
    if (goals.empty()) {
        ReportOnce(player, record, tier, "There are no goals set for tier {} in {}");
        return std::nullopt;
    }
    if (const AchievementState* state = FindGoalState(player.record, record.entity_template_id())) {
        const auto locked = state->locked_in_tier_goals().find(tier);
        if (locked != state->locked_in_tier_goals().end() && locked->second >= 0 && locked->second < goals.size())
            return locked->second;
    }
    const auto matchingGoal = std::ranges::find_if(
        goals, [&](const auto& goal) { return bool(CheckRequirements(goal.requirements(), player, now)); });
    if (matchingGoal != goals.end()) return int(matchingGoal - goals.begin());
    ReportOnce(player, record, tier, "Could not find a goal for tier {} in {}, returning first one");
    return 0;
}

const AchievementTierGoal* TierGoalOf(const LivePlayer& player, const EntityTemplate& record, int tier, Time now) {
    const auto choice = ChooseGoal(player, record, tier, now);
    return choice ? &ContentOf(record).tiers(tier).goals(*choice) : nullptr;
}

int CountReached(const std::vector<int>& goals, int points) {
    const auto highestReached =
        std::ranges::find_if(goals | std::views::reverse, [&](int goal) { return goal <= points; });
    return int(goals.rend() - highestReached);
}

GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& record, Time now) {
    GoalTrack track;
    for (int tier = 0; tier < ContentOf(record).tiers_size(); ++tier) {
        const auto* goal = TierGoalOf(player, record, tier, now);
        if (!goal) break; // the content has an error, so the goal ends with the previous tier
        track.TierPoints.push_back(GoalPoints(player, record, *goal, now));
    }
    if (const AchievementState* state = FindGoalState(player.record, record.entity_template_id())) {
        const int goals = int(track.TierPoints.size());
        track.Points = HasScoreExpired(ContentOf(record), *state, now) ? 0 : state->score();
        track.ClaimedTiers = std::clamp(state->tier_index(), 0, goals);
        track.ReachedTiers = std::clamp(state->next_claimable_tier_index() + 1, track.ClaimedTiers, goals);
    }
    return track;
}

// --- Scoring

namespace {

std::map<std::string, OpenGoals (*)(const LivePlayer&)>& OpenGoalSources() {
    static std::map<std::string, OpenGoals (*)(const LivePlayer&)> sources;
    return sources;
}

/// Returns by how many points the goal is behind a reported number, such as the player's level. Returns none if it is
/// not behind.
std::optional<int> PointsUpToValue(const GoalTrack& track, const ActionProperty& property) {
    const int* number = std::get_if<int>(&property.value);
    if (!number) logger.Error("ScoreAsValue expected an int value");
    return number && *number > track.Points ? std::optional(*number - track.Points) : std::nullopt;
}

/// Returns the points that the goal gains when the player reaches the league `property`; none if it gains no points.
std::optional<int> PointsUpToDivision(const LivePlayer& player, const EntityTemplate& record, const GoalTrack& track,
                                      const ActionProperty& property, Time now) {
    const auto* league = std::get_if<std::string>(&property.value);
    if (!league) {
        logger.Error("LeagueDivision expected a string value");
        return std::nullopt;
    }
    const int division = DivisionOfLeague(*league);
    for (int tier = int(track.TierPoints.size()) - 1; tier >= 0; --tier)
        if (DivisionOfLeague(TierGoalOf(player, record, tier, now)->score_str()) <= division)
            return track.Points <= tier ? std::optional(tier + 1 - track.Points) : std::nullopt;
    return std::nullopt;
}

/// Checks whether an action counts for a goal, and for how many points.
struct ActionCheck {
    const LivePlayer& player;
    const EntityTemplate& record;
    const std::vector<ActionProperty>& values;
    Time now;
    // The highest number of points that a single requirement gives. If it is 0, the action still gives one point.
    int points = 0;
    std::vector<ActionProperty> matchingValues;

    /// Returns the points that the value gives; none if it does not meet the requirement.
    std::optional<int> MatchValue(const AchievementScoreRequirement& requirement,
                                  const ActionProperty& property) const {
        const int* number = std::get_if<int>(&property.value);
        switch (requirement.req_case()) {
        case AchievementScoreRequirement::kStringReq: {
            const auto* text = std::get_if<std::string>(&property.value);
            const bool isSame = text && boost::trim_copy(*text) == boost::trim_copy(requirement.string_req().value());
            return isSame ? std::optional(0) : std::nullopt;
        }
        case AchievementScoreRequirement::kIntReq:
            return number && CheckValue(*number, requirement.int_req().check_type(), requirement.int_req().value())
                       ? std::optional(*number)
                       : std::nullopt;
        case AchievementScoreRequirement::kCustomReq: {
            const GoalTrack track = TrackOf(player, record, now);
            const std::string& rule = requirement.custom_req().value();
            if (rule == "ScoreAsValue") return PointsUpToValue(track, property);
            if (rule == "LeagueDivision") return PointsUpToDivision(player, record, track, property, now);
            return std::nullopt;
        }
        default: return std::nullopt;
        }
    }

    bool Check(const google::protobuf::RepeatedPtrField<AchievementScoreRequirement>& requirements, bool needsAll) {
        bool isMet = true;
        for (const auto& requirement : requirements) {
            if (!CheckRequirements(requirement.active_requirements(), player, now)) continue;
            int count = 0, maxNumber = 0;
            for (const auto& value : values) {
                const auto number = value.type == requirement.type() ? MatchValue(requirement, value) : std::nullopt;
                if (!number) continue;
                ++count;
                maxNumber = std::max(maxNumber, *number);
                matchingValues.push_back(value);
            }
            isMet = count > 0;
            if (isMet && requirement.use_value_as_score())
                points = std::max(points, maxNumber);
            else if (isMet && requirement.use_pass_count_as_score())
                points = std::max(points, count);
            if (isMet != needsAll) return isMet;
        }
        return isMet;
    }
};

} // namespace

void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer&)) {
    OpenGoalSources()[std::move(feature)] = goals;
}

OpenGoals GetOpenGoals(const LivePlayer& player) {
    OpenGoals all;
    for (const auto& [feature, goals] : OpenGoalSources())
        for (const auto* goal : goals(player))
            if (!client::Contains(all, goal)) all.push_back(goal);
    return all;
}

GoalChanges CalculateGoalChanges(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
                                 const std::vector<ActionProperty>& values, Time now) {
    GoalChanges changes;
    for (const auto* record : goals) {
        const auto& scoreAction = ContentOf(*record).score_action();
        if (scoreAction.type() != action) continue;
        ActionCheck check{player, *record, values, now};
        const bool counts =
            check.Check(scoreAction.all_requirements(), true) && check.Check(scoreAction.any_requirements(), false);
        if (!counts && !ContentOf(*record).has_didnt_score()) continue;
        const GoalTrack track = TrackOf(player, *record, now);
        if (track.ReachedTiers >= int(track.TierPoints.size())) continue;
        if (counts)
            changes.ScoredGoals.push_back({record, track.Points,
                                           std::min(std::max(1, check.points), track.TierPoints.back() - track.Points),
                                           std::move(check.matchingValues)});
        else if (track.Points > 0)
            changes.GoalsToReset.push_back(record);
    }
    return changes;
}

// --- Commands

PlayerCommand CreateScoreAchievementCommand(int etid, int points) {
    ScoreAchievementCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_score(points);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ScoreAchievementCommand& command, CommandScope& scope) {
    logger.Info("Executing ScoreAchievement command.");
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return OkResult();
    AchievementState& state = EnsureGoalState(scope.player, etid, scope.now);
    if (HasScoreExpired(ContentOf(*record), state, scope.now)) state.set_score(0);
    if (ContentOf(*record).has_end_of_day())
        *state.mutable_reset_at() =
            ToTimestamp(NextLocalMidnight(scope.now, ContentOf(*record).end_of_day().day_offset()));
    state.set_score(state.score() + command.score());
    const int reached = CountReached(TrackOf(scope.player, *record, scope.now).TierPoints, state.score()) - 1;
    if (reached > state.next_claimable_tier_index()) {
        state.set_next_claimable_tier_index(reached);
        LockGoal(scope.player, *record, scope.now);
    }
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

/// Called when the last tier of a goal was claimed. Counts the finished goal for its group, and restarts a goal that
/// repeats.
static void FinishGoal(LivePlayer& player, const Component& content, const GoalTrack& track, AchievementState& state) {
    if (content.achievement_group_etid())
        IncrementCounter(player, fmt::format("{}_completed", content.achievement_group_etid()));
    if (!content.recycle_tiers()) return;
    state.set_tier_index(0);
    state.set_last_claimed_tier_index(-1);
    state.set_next_claimable_tier_index(-1);
    // Subtracts the points of the finished round. Otherwise the next point would reach all tiers at once.
    if (!content.tier_reset()) state.set_score(std::max(0, state.score() - track.TierPoints.back()));
}

PlayerCommandResult ExecuteCommand(const ClaimAchievementTierRewardsCommand& command, CommandScope& scope) {
    logger.Info("Executing ClaimAchievementTierRewards command.");
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    ClaimAchievementTierRewardsResult result;
    const GoalTrack track = record ? TrackOf(scope.player, *record, scope.now) : GoalTrack();
    if (!track.HasReward()) return OkResult(std::move(result)); // there is no reward, or it was claimed already
    const auto* goal = TierGoalOf(scope.player, *record, track.ClaimedTiers, scope.now);
    const auto grantResult =
        ProcessGrants(scope.player, goal->rewards(), scope.now, scope.CreateContext(GrantContextType::Achievements));
    result.mutable_grants()->Assign(grantResult.AllGrants.begin(), grantResult.AllGrants.end());
    AchievementState& state = EnsureGoalState(scope.player, etid, scope.now);
    state.set_last_claimed_tier_index(track.ClaimedTiers);
    state.set_tier_index(track.ClaimedTiers + 1);
    if (ContentOf(*record).tier_reset()) state.set_score(std::max(0, state.score() - track.CurrentTierPoints()));
    if (track.ClaimedTiers + 1 == int(track.TierPoints.size()))
        FinishGoal(scope.player, ContentOf(*record), track, state);
    (*scope.player.record.mutable_flags())[fmt::format("{}_trophyroom", etid)] = 1;
    AchievementTierClaimedModelEvent event;
    event.set_entity_template_id(etid);
    *event.mutable_rewards() = result.grants();
    scope.player.Raise(std::move(event));
    return OkResult(std::move(result));
}

void AddGoalCommands(CommandTable& commands) {
    commands.Add<ScoreAchievementCommand>();
    MarkAutomatic<ScoreAchievementCommand>();
    commands.Add<ClaimAchievementTierRewardsCommand>();
    AddGoalStateCommands(commands);
}

} // namespace game

namespace client {

using game::KnownETs::ResourceXp;

static game::Scored lastTurnScores;

std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal) {
    const auto scored = std::ranges::find(lastTurnScores, &goal, &game::ScoredAchievement::achievement);
    if (scored == lastTurnScores.end()) return std::nullopt;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto track = game::TrackOf(player, goal, now);
    const auto nextTier = std::ranges::upper_bound(track.TierPoints, scored->scoreBefore);
    const int target = nextTier == track.TierPoints.end() ? track.TierPoints.back() : *nextTier;
    const auto& presentation = goal.components().achievement().presentation();
    TurnProgress progress{.Icon = presentation.icon().path(),
                          .Text = Loc::alize(presentation.name()),
                          .Before = std::min(scored->scoreBefore, target),
                          .Now = std::min(scored->scoreBefore + scored->scoreInc, target),
                          .Goal = target};
    for (const auto& value : scored->matchingValues) {
        progress.IsByBonusCells |= value.type == game::BounsTiles;
        if (value.type == game::CompletedWorLen) progress.WordLengths.insert(std::get<int>(value.value));
    }
    const int tier = std::min(int(nextTier - track.TierPoints.begin()), int(track.TierPoints.size()) - 1);
    if (const auto* tierGoal = game::TierGoalOf(player, goal, tier, now)) {
        const auto rewards = game::GetRequirementPassingGrants(player, tierGoal->rewards(), now);
        if (!rewards.empty()) progress.Reward = rewards[0];
    }
    return progress;
}

platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action,
                                        std::vector<game::ActionProperty> values) {
    if (!GameState::Player) co_return game::Scored();
    const game::LivePlayer& player = *GameState::Player;
    auto [scored, lost] =
        game::CalculateGoalChanges(player, game::GetOpenGoals(player), action, values, GameTime::Now());
    if (action == game::SubmitTurn) lastTurnScores = scored;
    std::vector<game::PlayerCommand> commands;
    for (const auto& scoredGoal : scored)
        commands.push_back(
            game::CreateScoreAchievementCommand(scoredGoal.achievement->entity_template_id(), scoredGoal.scoreInc));
    for (const auto* goal : lost)
        commands.push_back(game::CreateResetAchievementScoreCommand(goal->entity_template_id()));
    if (!commands.empty()) co_await EnqueueTogether(std::move(commands));
    co_return scored;
}

static void LogClaim(const game::EntityTemplate& goal, int tier, const std::vector<game::Grant>& grants) {
    int experience = 0;
    for (const auto& grant : grants)
        if (grant.grant_type() == game::ResourceGrant && grant.grant_subject_id() == ResourceXp)
            experience += grant.grant_amount();
    const std::string kind = game::GoalCategory(goal);
    Stats::Count(StatsAction::achievements_claim, {{StatsProp::entity_template_name, ET::GetName(goal)},
                                                   {StatsProp::achievement_milestone, tier},
                                                   {StatsProp::xp_granted, experience},
                                                   {StatsProp::type, kind}});
    if (kind == "daily" && ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("daily_goal_complete");
}

namespace {

struct UnclaimedTier {
    const game::EntityTemplate* goal;
    int tier;
};

std::vector<UnclaimedTier> FindUnclaimedTiers(const std::vector<int>& etids) {
    const game::LivePlayer& player = *GameState::Player;
    std::vector<UnclaimedTier> claims;
    for (const int etid : etids) {
        const auto* record = player.Templates().GetEntityTemplateById(etid);
        const auto track = record ? game::TrackOf(player, *record, GameTime::Now()) : game::GoalTrack();
        for (int tier = track.ClaimedTiers; tier < track.ReachedTiers; ++tier) claims.push_back({record, tier});
    }
    return claims;
}

platform::DetachedTask<std::vector<game::Grant>> ClaimTiers(std::vector<UnclaimedTier> claims,
                                                            std::vector<game::PlayerCommand> extraCommands) {
    // The claims come before the extra commands, so that result i belongs to claim i.
    std::vector<game::PlayerCommand> commands;
    for (const auto& claim : claims)
        commands.push_back(game::CreateClaimAchievementTierRewardsCommand(claim.goal->entity_template_id()));
    std::ranges::move(extraCommands, std::back_inserter(commands));
    std::vector<game::Grant> rewards;
    if (commands.empty()) co_return rewards;
    const auto results = co_await EnqueueTogether(std::move(commands));
    for (size_t i = 0; i < claims.size(); ++i) {
        const auto& grants = results[i].claim_achievement_tier_rewards_result().grants();
        if (grants.empty()) continue; // nothing was granted, for instance because the reward was claimed already
        LogClaim(*claims[i].goal, claims[i].tier, {grants.begin(), grants.end()});
        rewards.insert(rewards.end(), grants.begin(), grants.end());
    }
    co_return rewards;
}

} // namespace

platform::DetachedTask<std::vector<game::Grant>> ClaimReachedTiers(std::vector<int> etids,
                                                                   std::vector<game::PlayerCommand> extraCommands) {
    return ClaimTiers(FindUnclaimedTiers(etids), std::move(extraCommands));
}

platform::DetachedTask<std::vector<game::Grant>> ClaimNextTier(int etid) {
    auto unclaimedTiers = FindUnclaimedTiers({etid});
    if (unclaimedTiers.size() > 1) unclaimedTiers.resize(1);
    return ClaimTiers(std::move(unclaimedTiers), {});
}

static std::vector<game::Grant> turnRewards;

void ShowRewardsAfterTurn(const std::vector<game::Grant>& rewards) {
    turnRewards.insert(turnRewards.end(), rewards.begin(), rewards.end());
}

std::string DescribeGoal(const game::EntityTemplate& goal, std::optional<int> tier) {
    const game::LivePlayer& player = *GameState::Player;
    const auto track = game::TrackOf(player, goal, GameTime::Now());
    const int shownTier = tier.value_or(track.CurrentTier());
    const auto* tierGoal = game::TierGoalOf(player, goal, shownTier, GameTime::Now());
    return Loc::alize(
        goal.components().achievement().presentation().description(),
        {{"score", std::to_string(track.TierPoints.empty() ? 0 : track.TierPoints.at(std::size_t(shownTier)))},
         {"score_desc", tierGoal && tierGoal->has_score_desc() ? Loc::alize(tierGoal->score_desc()) : ""}});
}

static int DivisionOf(const std::string& league) {
    const auto& social = ServiceLocator::Social;
    const auto* rules = social && social->Leagues ? social->Leagues->Rules() : nullptr;
    return rules ? rules->IndexOf(league) : 0;
}

void RegisterGoals(Features& features) {
    game::DivisionOfLeague = &DivisionOf;
    game::AddGoalCommands(*features.commands);
    game::FeatureHooks::ScoreAchievements = &ScoreGoals;
    MatchHooks::TurnTaken.Add(HomeEntries::Get(), [](const TurnSummary&) {
        // Clears the scores of the previous turn, since a turn without points does not replace them.
        lastTurnScores.clear();
        turnRewards.clear();
    });
    MatchHooks::TurnShown.Add(HomeEntries::Get(),
                              [](const Match&) { WrapErrors(FlyUpText::Play(std::exchange(turnRewards, {}))); });
    features.Widget<AchievementUI>();
    features.Widget<ClaimButton>();
    features.Widget<RewardTrack>();
    features.Widget<RewardTrackMark>();
    features.Layout<FlyUpAchievementRewards>("UI/Widgets/AchievementsFlyUp");
}

} // namespace client
