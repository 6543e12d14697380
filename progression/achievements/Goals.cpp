#include "progression/achievements/Goals.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "progression/achievements/GoalStates.h"
#include "progression/achievements/RewardTrack.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/leagues/LeagueManager.h"
#include "services/social/SocialManager.h"
#include "state/Deeds.h"
#include "state/EngagementMods.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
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

/// Returns the setting that adjusts the points of temporary goals to the player; 0 for other goals.
int FittedBy(const EntityTemplate& record) {
    const auto& components = record.components();
    if (components.has_seasonal_achievement()) return KnownETs::EngagementModSeasonalAchievements;
    if (components.has_collection_event()) return KnownETs::EngagementModCollectionEvent;
    if (components.has_travel_world()) return KnownETs::EngagementModTravelWorld;
    return IsDailyGoal(record) ? KnownETs::EngagementModDailyGoals : 0;
}

/// Whether the points have expired, because the allowed time since the last one is over.
bool HasLapsed(const Component& content, const AchievementState& state, Time now) {
    return content.has_end_of_day() && state.has_reset_at() &&
           IsOver(ToTime(state.reset_at()), std::chrono::days(content.end_of_day().day_offset() + 2), now);
}

/// Logs an error in the content only once, since it occurs in every frame.
void ReportOnce(const LivePlayer& player, const EntityTemplate& record, int tier, const char* fault) {
    static std::set<std::pair<int, int>> reported;
    const int etid = record.entity_template_id();
    if (reported.emplace(etid, tier).second)
        logger.Error("{}", fmt::format(fmt::runtime(fault), tier, player.Templates().GetEntityTemplateName(etid)));
}

} // namespace

bool IsFittedToPlayer(const EntityTemplate& record) { return FittedBy(record) != 0; }

int GoalPoints(const LivePlayer& player, const EntityTemplate& record, const AchievementTierGoal& goal, Time now) {
    const int factor = FittedBy(record);
    if (!factor) return goal.score();
    const bool isShared = factor == KnownETs::EngagementModDailyGoals; // one value for all daily goals
    return GetValueModifiedByEngagement(
        player, goal.score(), factor,
        isShared ? "dau" : player.Templates().GetEntityTemplateName(record.entity_template_id()), now);
}

std::string KindOfGoal(const EntityTemplate& record) {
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
    const auto fit = std::ranges::find_if(
        goals, [&](const auto& goal) { return bool(CheckRequirements(goal.requirements(), player, now)); });
    if (fit != goals.end()) return int(fit - goals.begin());
    ReportOnce(player, record, tier, "Could not find a goal for tier {} in {}, returning first one");
    return 0;
}

const AchievementTierGoal* GoalOf(const LivePlayer& player, const EntityTemplate& record, int tier, Time now) {
    const auto choice = ChooseGoal(player, record, tier, now);
    return choice ? &ContentOf(record).tiers(tier).goals(*choice) : nullptr;
}

int CountReached(const std::vector<int>& goals, int points) {
    const auto last = std::ranges::find_if(goals | std::views::reverse, [&](int goal) { return goal <= points; });
    return int(goals.rend() - last);
}

GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& record, Time now) {
    GoalTrack track;
    for (int tier = 0; tier < ContentOf(record).tiers_size(); ++tier) {
        const auto* goal = GoalOf(player, record, tier, now);
        if (!goal) break; // an error in the content: the track ends here
        track.Goals.push_back(GoalPoints(player, record, *goal, now));
    }
    if (const AchievementState* state = FindGoalState(player.record, record.entity_template_id())) {
        const int goals = int(track.Goals.size());
        track.Points = HasLapsed(ContentOf(record), *state, now) ? 0 : state->score();
        track.Paid = std::clamp(state->tier_index(), 0, goals);
        track.Reached = std::clamp(state->next_claimable_tier_index() + 1, track.Paid, goals);
    }
    return track;
}

// --- Scoring

namespace {

std::map<std::string, OpenGoals (*)(const LivePlayer&)>& Sources() {
    static std::map<std::string, OpenGoals (*)(const LivePlayer&)> sources;
    return sources;
}

/// Returns the points missing up to the reported number; none if it is not higher.
std::optional<int> RaiseTo(const GoalTrack& track, const ScoreValue& given) {
    const int* number = std::get_if<int>(&given.value);
    if (!number) logger.Error("ScoreAsValue expected an int value");
    return number && *number > track.Points ? std::optional(*number - track.Points) : std::nullopt;
}

/// Returns the points missing up to the tier of the player's league; none if it is not higher.
std::optional<int> CountDivisions(const LivePlayer& player, const EntityTemplate& record, const GoalTrack& track,
                                  const ScoreValue& given, Time now) {
    const auto* league = std::get_if<std::string>(&given.value);
    if (!league) {
        logger.Error("LeagueDivision expected a string value");
        return std::nullopt;
    }
    const int division = DivisionOfLeague(*league);
    for (int tier = int(track.Goals.size()) - 1; tier >= 0; --tier)
        if (DivisionOfLeague(GoalOf(player, record, tier, now)->score_str()) <= division)
            return track.Points <= tier ? std::optional(tier + 1 - track.Points) : std::nullopt;
    return std::nullopt;
}

/// Checks an action against one goal.
struct ActionCheck {
    const LivePlayer& player;
    const EntityTemplate& record;
    const std::vector<ScoreValue>& values;
    Time now;
    int points = 0; // taken from the values; 0 counts the action itself as one point
    std::vector<ScoreValue> passed;

    /// Returns the number in the value, or 0; none if it does not meet the requirement.
    std::optional<int> Offer(const AchievementScoreRequirement& asked, const ScoreValue& given) const {
        const int* number = std::get_if<int>(&given.value);
        switch (asked.req_case()) {
        case AchievementScoreRequirement::kStringReq: {
            const auto* text = std::get_if<std::string>(&given.value);
            const bool isSame = text && boost::trim_copy(*text) == boost::trim_copy(asked.string_req().value());
            return isSame ? std::optional(0) : std::nullopt;
        }
        case AchievementScoreRequirement::kIntReq:
            return number && CheckValue(*number, asked.int_req().check_type(), asked.int_req().value())
                       ? std::optional(*number)
                       : std::nullopt;
        case AchievementScoreRequirement::kCustomReq: {
            const GoalTrack track = TrackOf(player, record, now);
            const std::string& rule = asked.custom_req().value();
            if (rule == "ScoreAsValue") return RaiseTo(track, given);
            if (rule == "LeagueDivision") return CountDivisions(player, record, track, given, now);
            return std::nullopt;
        }
        default: return std::nullopt;
        }
    }

    bool Check(const google::protobuf::RepeatedPtrField<AchievementScoreRequirement>& asked, bool needsAll) {
        bool isFine = true;
        for (const auto& one : asked) {
            if (!CheckRequirements(one.active_requirements(), player, now)) continue;
            int count = 0, highestOffer = 0;
            for (const auto& value : values) {
                const auto offer = value.type == one.type() ? Offer(one, value) : std::nullopt;
                if (!offer) continue;
                ++count;
                highestOffer = std::max(highestOffer, *offer);
                passed.push_back(value);
            }
            isFine = count > 0;
            if (isFine && one.use_value_as_score())
                points = std::max(points, highestOffer);
            else if (isFine && one.use_pass_count_as_score())
                points = std::max(points, count);
            if (isFine != needsAll) return isFine;
        }
        return isFine;
    }
};

} // namespace

void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer&)) { Sources()[std::move(feature)] = goals; }

OpenGoals GetOpenGoals(const LivePlayer& player) {
    OpenGoals all;
    for (const auto& [feature, goals] : Sources())
        for (const auto* goal : goals(player))
            if (!client::Contains(all, goal)) all.push_back(goal);
    return all;
}

GoalChanges CalculateGoalChanges(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
                                 const std::vector<ScoreValue>& values, Time now) {
    GoalChanges weighed;
    for (const auto* record : goals) {
        const auto& asked = ContentOf(*record).score_action();
        if (asked.type() != action) continue;
        ActionCheck weighing{player, *record, values, now};
        const bool counts =
            weighing.Check(asked.all_requirements(), true) && weighing.Check(asked.any_requirements(), false);
        if (!counts && !ContentOf(*record).has_didnt_score()) continue;
        const GoalTrack track = TrackOf(player, *record, now);
        if (track.Reached >= int(track.Goals.size())) continue;
        if (counts)
            weighed.Moved.push_back({record, track.Points,
                                     std::min(std::max(1, weighing.points), track.Goals.back() - track.Points),
                                     std::move(weighing.passed)});
        else if (track.Points > 0)
            weighed.Lost.push_back(record);
    }
    return weighed;
}

// --- Commands

PlayerCommand CreateScoreAchievementCommand(int etid, int points) {
    ScoreAchievementCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_score(points);
    return Command(std::move(payload));
}

/// Returns the end of the player's local day, `daysMore` days later.
static Time EndOfDay(Time now, int daysMore) {
    return platform::MomentOfLocalTime(platform::GetStartOfDay(platform::LocalTimeOf(now)) +
                                       std::chrono::days(daysMore + 1));
}

PlayerCommandResult ExecuteCommand(const ScoreAchievementCommand& command, CommandScope& scope) {
    logger.Info("Executing ScoreAchievement command.");
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return OkResult();
    AchievementState& state = GoalStateOf(scope.player, etid, scope.now);
    if (HasLapsed(ContentOf(*record), state, scope.now)) state.set_score(0);
    if (ContentOf(*record).has_end_of_day())
        *state.mutable_reset_at() = ToTimestamp(EndOfDay(scope.now, ContentOf(*record).end_of_day().day_offset()));
    state.set_score(state.score() + command.score());
    const int reached = CountReached(TrackOf(scope.player, *record, scope.now).Goals, state.score()) - 1;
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

/// Runs when the last tier of a goal is paid. Recurring goals start again.
static void Complete(LivePlayer& player, const Component& content, const GoalTrack& track, AchievementState& state) {
    if (content.achievement_group_etid())
        IncrementCounter(player, fmt::format("{}_completed", content.achievement_group_etid()));
    if (!content.recycle_tiers()) return;
    state.set_tier_index(0);
    state.set_last_claimed_tier_index(-1);
    state.set_next_claimable_tier_index(-1);
    // With the old score, the next point would reach all tiers at once.
    if (!content.tier_reset()) state.set_score(std::max(0, state.score() - track.Goals.back()));
}

PlayerCommandResult ExecuteCommand(const ClaimAchievementTierRewardsCommand& command, CommandScope& scope) {
    logger.Info("Executing ClaimAchievementTierRewards command.");
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    ClaimAchievementTierRewardsResult answer;
    const GoalTrack track = record ? TrackOf(scope.player, *record, scope.now) : GoalTrack();
    if (!track.HasReward()) return OkResult(std::move(answer)); // paid already
    const auto* goal = GoalOf(scope.player, *record, track.Paid, scope.now);
    const auto given =
        ProcessGrants(scope.player, goal->rewards(), scope.now, scope.CreateContext(GrantContextType::Achievements));
    answer.mutable_grants()->Assign(given.AllGrants.begin(), given.AllGrants.end());
    AchievementState& state = GoalStateOf(scope.player, etid, scope.now);
    state.set_last_claimed_tier_index(track.Paid);
    state.set_tier_index(track.Paid + 1);
    if (ContentOf(*record).tier_reset()) state.set_score(std::max(0, state.score() - track.CurrentGoal()));
    if (track.Paid + 1 == int(track.Goals.size())) Complete(scope.player, ContentOf(*record), track, state);
    (*scope.player.record.mutable_flags())[fmt::format("{}_trophyroom", etid)] = 1;
    AchievementTierClaimedModelEvent event;
    event.set_entity_template_id(etid);
    *event.mutable_rewards() = answer.grants();
    scope.player.Raise(std::move(event));
    return OkResult(std::move(answer));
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

static game::Scored lastTurn;

std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal) {
    const auto moved = std::ranges::find(lastTurn, &goal, &game::ScoredAchievement::achievement);
    if (moved == lastTurn.end()) return std::nullopt;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto track = game::TrackOf(player, goal, now);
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
    const int tier = std::min(int(next - track.Goals.begin()), int(track.Goals.size()) - 1);
    if (const auto* paid = game::GoalOf(player, goal, tier, now)) {
        const auto rewards = game::GetRequirementPassingGrants(player, paid->rewards(), now);
        if (!rewards.empty()) progress.Reward = rewards[0];
    }
    return progress;
}

platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action, std::vector<game::ScoreValue> values) {
    if (!GameState::Player) co_return game::Scored();
    const game::LivePlayer& player = *GameState::Player;
    auto [scored, lost] =
        game::CalculateGoalChanges(player, game::GetOpenGoals(player), action, values, GameTime::Now());
    if (action == game::SubmitTurn) lastTurn = scored;
    std::vector<game::PlayerCommand> commands;
    for (const auto& one : scored)
        commands.push_back(game::CreateScoreAchievementCommand(one.achievement->entity_template_id(), one.scoreInc));
    for (const auto* goal : lost)
        commands.push_back(game::CreateResetAchievementScoreCommand(goal->entity_template_id()));
    if (!commands.empty()) co_await EnqueueTogether(std::move(commands));
    co_return scored;
}

static void CountClaim(const game::EntityTemplate& goal, int tier, const std::vector<game::Grant>& grants) {
    int experience = 0;
    for (const auto& grant : grants)
        if (grant.grant_type() == game::ResourceGrant && grant.grant_subject_id() == ResourceXp)
            experience += grant.grant_amount();
    const std::string kind = game::KindOfGoal(goal);
    Stats::Count(StatsAction::achievements_claim, {{StatsProp::entity_template_name, ET::GetName(goal)},
                                                   {StatsProp::achievement_milestone, tier},
                                                   {StatsProp::xp_granted, experience},
                                                   {StatsProp::type, kind}});
    if (kind == "daily" && ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("daily_goal_complete");
}

namespace {

struct OwedTier {
    const game::EntityTemplate* goal;
    int tier;
};

std::vector<OwedTier> FindOwedTiers(const std::vector<int>& etids) {
    const game::LivePlayer& player = *GameState::Player;
    std::vector<OwedTier> claims;
    for (const int etid : etids) {
        const auto* record = player.Templates().GetEntityTemplateById(etid);
        const auto track = record ? game::TrackOf(player, *record, GameTime::Now()) : game::GoalTrack();
        for (int tier = track.Paid; tier < track.Reached; ++tier) claims.push_back({record, tier});
    }
    return claims;
}

platform::Errand<std::vector<game::Grant>> FetchTiers(std::vector<OwedTier> claims,
                                                      std::vector<game::PlayerCommand> with) {
    // The claims come first, so that their answers have the same indices.
    std::vector<game::PlayerCommand> commands;
    for (const auto& claim : claims)
        commands.push_back(game::CreateClaimAchievementTierRewardsCommand(claim.goal->entity_template_id()));
    std::ranges::move(with, std::back_inserter(commands));
    std::vector<game::Grant> given;
    if (commands.empty()) co_return given;
    const auto answers = co_await EnqueueTogether(std::move(commands));
    for (size_t i = 0; i < claims.size(); ++i) {
        const auto& grants = answers[i].claim_achievement_tier_rewards_result().grants();
        if (grants.empty()) continue; // claimed already
        CountClaim(*claims[i].goal, claims[i].tier, {grants.begin(), grants.end()});
        given.insert(given.end(), grants.begin(), grants.end());
    }
    co_return given;
}

} // namespace

platform::Errand<std::vector<game::Grant>> ClaimReached(std::vector<int> etids, std::vector<game::PlayerCommand> with) {
    return FetchTiers(FindOwedTiers(etids), std::move(with));
}

platform::Errand<std::vector<game::Grant>> ClaimNext(int etid) {
    auto owed = FindOwedTiers({etid});
    if (owed.size() > 1) owed.resize(1);
    return FetchTiers(std::move(owed), {});
}

static std::vector<game::Grant> earnedByTurn;

void ShowAfterTurn(const std::vector<game::Grant>& given) {
    earnedByTurn.insert(earnedByTurn.end(), given.begin(), given.end());
}

std::string DescribeGoal(const game::EntityTemplate& goal, std::optional<int> step) {
    const game::LivePlayer& player = *GameState::Player;
    const auto track = game::TrackOf(player, goal, GameTime::Now());
    const int shown = step.value_or(track.Current());
    const auto* current = game::GoalOf(player, goal, shown, GameTime::Now());
    return Loc::alize(goal.components().achievement().presentation().description(),
                      {{"score", std::to_string(track.Goals.empty() ? 0 : track.Goals.at(std::size_t(shown)))},
                       {"score_desc", current && current->has_score_desc() ? Loc::alize(current->score_desc()) : ""}});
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
        lastTurn.clear(); // not every turn is scored
        earnedByTurn.clear();
    });
    MatchHooks::TurnShown.Add(HomeEntries::Get(),
                              [](const Match&) { WrapErrors(FlyUpText::Play(std::exchange(earnedByTurn, {}))); });
    features.Widget<AchievementUI>();
    features.Widget<ClaimButton>();
    features.Widget<RewardTrack>();
    features.Widget<RewardTrackMark>();
    features.Layout<FlyUpAchievementRewards>("UI/Widgets/AchievementsFlyUp");
}

} // namespace client
