#include "progression/achievements/AchievementsManager.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/rules/MatchHooks.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/GoalStates.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "state/Requirements.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"

namespace client {

using game::EntityTemplate;
using platform::Task;
using namespace std::chrono_literals;
namespace KnownETs = game::KnownETs;

namespace {

constexpr const char* skipMissionsFlag = "skip_player_missions";

const game::AchievementComponent& ContentOf(const EntityTemplate& goal) { return goal.components().achievement(); }

game::OpenGoals GoalsOfManager(const game::LivePlayer&) {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !manager->IsReady()) return {};
    game::OpenGoals open = manager->GetActiveMissionAchievements();
    std::ranges::copy(manager->GetActiveNormalAchievements(), std::back_inserter(open));
    std::ranges::copy(manager->GetActiveGroupAchievements(), std::back_inserter(open));
    return open;
}

/// Returns how many tiers of each achievement the player has claimed. These numbers are sent to other players.
game::FeatureHooks::Tiers TiersOfPlayer() {
    game::FeatureHooks::Tiers tiers;
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !manager->IsReady()) return tiers;
    for (const auto* goal : manager->GetActiveNormalAchievements())
        if (const int claimedTiers = game::TrackOf(*GameState::Player, *goal, GameTime::Now()).ClaimedTiers)
            tiers.emplace_back(goal->entity_template_id(), claimedTiers);
    return tiers;
}

int IsDailyGoalActive(const game::LivePlayer& player, const game::Requirement&, platform::Time) {
    const auto& manager = ServiceLocator::Achievements;
    return manager && manager->FindOpenGroup(KnownETs::AchievementGroupDaily) &&
           !game::ActiveGoalsIn(player, KnownETs::AchievementGroupDaily).empty();
}

} // namespace

void RegisterAchievements(Features& features) {
    game::AddGoalGroupCommands(*features.commands);
    features.Manager(ServiceLocator::Achievements);
    features.AtSessionStart(ServiceLocator::Achievements, &AchievementsManager::OnSessionStart);
    game::AddOpenGoals("achievements", &GoalsOfManager);
    game::FeatureHooks::AchievementTiers = &TiersOfPlayer;
    game::RegisterRequirement(game::DailyAchievementIsActiveRequirement, &IsDailyGoalActive);
}

void AchievementsManager::Init() {
    const auto& templates = GameState::Player->Templates();
    for (const auto* goal : templates.GetEntityTemplatesByTag(game::Achievement)) {
        const auto& components = goal->components();
        const bool belongsToEvent = components.has_seasonal_achievement() || components.has_collection_event() ||
                                    components.has_travel_world() || ContentOf(*goal).type() == game::RaceMode;
        if (belongsToEvent || ContentOf(*goal).achievement_group_etid()) continue;
        (ContentOf(*goal).is_player_mission() ? missionGoals : normalGoals).push_back(goal);
    }
    groups = game::FindGoalGroups(templates);
    UpdateManager::Register(*this);
    // Starts new goals before the turn is counted, so that the turn counts for them.
    MatchHooks::TurnTaken.Add(*this, [this](const TurnSummary&) { Update(); });
}

Task<void> AchievementsManager::OnSessionStart(bool isNew) {
    hasSessionStarted = true;
    isNewDay = isNew;
    lastCountedDay = platform::DayIndex(GameTime::NowLocal()); // days since 1970, like `dau_date`
    co_await Refresh();
}

void AchievementsManager::Update() {
    if (!hasSessionStarted || !GameState::Player) return;
    // `dau_date` also changes while the game is open, soon after midnight.
    if (const int today = GameState::Player->record.dau_date(); today > lastCountedDay) {
        lastCountedDay = today;
        isNewDay = true;
    }
    if (!isUpdating) WrapErrors(Refresh());
}

Task<void> AchievementsManager::Refresh() {
    const ReentrancyGuard guard(isUpdating);
    if (!guard || !GameState::Player || !Feature::IsUnlocked(KnownETs::FeatureAchievements)) co_return;
    if (!std::exchange(isReady, true)) co_await PrepareStates();
    if (std::exchange(isNewDay, false)) co_await ScoreGoals(game::OpenAppNewDay, {});
    co_await RefreshGroups();
}

// --- Saved states

Task<void> AchievementsManager::PrepareStates() {
    co_await RepairStates();
    co_await CountEarlierProgress();
}

Task<void> AchievementsManager::RepairStates() {
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    std::vector<game::PlayerCommand> commands;
    // Missions are only for players who have no achievement state when missions are unlocked.
    if (Feature::IsUnlocked(KnownETs::FeaturePlayerMissions) && !player.record.flags().contains(skipMissionsFlag))
        commands.push_back(game::CreateSetFlagCommand(skipMissionsFlag, !player.record.achievement_states().empty()));
    for (const auto& [etid, state] : player.record.achievement_states()) {
        if (state.version() < 1)
            commands.push_back(game::CreateUpdateAchievementStateVersionCommand(etid));
        else if (const auto fault = game::FindGoalFault(player, etid, now); fault != game::GoalFault::None)
            commands.push_back(game::CreateFixAchievementStateCommand(etid, fault));
    }
    for (const auto* goal : player.Templates().GetEntityTemplatesByTag(game::Achievement)) {
        const int etid = goal->entity_template_id();
        const auto* state = game::FindGoalState(player, etid);
        if (!state)
            commands.push_back(game::CreateCreateAchievementStateCommand(etid));
        else if (state->score() > 0 && state->has_reset_at() && ContentOf(*goal).has_end_of_day() &&
                 game::IsOver(game::ToTime(state->reset_at()),
                              std::chrono::days(ContentOf(*goal).end_of_day().day_offset() + 2), now))
            commands.push_back(game::CreateResetAchievementScoreCommand(etid));
    }
    if (!commands.empty()) co_await EnqueueTogether(std::move(commands));
}

/// Counts what the player achieved before achievements were unlocked: the connection to a social network, the league
/// points and the league.
Task<void> AchievementsManager::CountEarlierProgress() {
    if (game::FeatureHooks::IsConnectedToSocialNetwork()) co_await ScoreGoals(game::ConnectToFB, {});
    if (!ServiceLocator::Social || ServiceLocator::Social->IsOffline()) co_return;
    const auto& me = ServiceLocator::Social->Me();
    const auto* leaguePointsState = game::FindGoalState(*GameState::Player, KnownETs::LeaguePointsAchievement);
    if (const int missingPoints = me.LeaguePoints - (leaguePointsState ? leaguePointsState->score() : 0);
        missingPoints > 0)
        co_await ScoreGoals(game::LeagueAchievementScoreAction,
                            {{game::LeaguePointsAchievementScoreRequirement, missingPoints}});
    co_await ScoreGoals(game::LeagueAchievementScoreAction,
                        {{game::LeagueDivisionAchievementScoreRequirement, me.CurrentLeague}});
}

// --- Open goals

bool AchievementsManager::IsAchievementActive(const EntityTemplate& goal) const {
    if (!game::CheckRequirements(ContentOf(goal).requirements(), *GameState::Player, GameTime::Now())) return false;
    if (ContentOf(goal).type() != game::RewardPass) return true;
    const std::string name = ET::GetName(goal);
    if (name == "e_achievement_rp_02" || name == "e_achievement_rp_11" || name == "e_achievement_rp_w03")
        return JourneyTimeLeft().value_or(0h) >= 24h;
    if (name != "e_achievement_rp_w02" && name != "e_achievement_rp_w07") return true;
    // These goals need a certain number of days, so the season and the goal's own period must last long enough.
    const int tier = game::TrackOf(*GameState::Player, goal, GameTime::Now()).CurrentTier();
    const auto* current = game::TierGoalOf(*GameState::Player, goal, tier, GameTime::Now());
    auto timeLeft = PassTimeLeft().value_or(0h);
    if (const auto* group = FindOpenGroup(ContentOf(goal).achievement_group_etid());
        group && group->Schedule.OpenSeconds > 0)
        timeLeft = std::min(timeLeft, game::PeriodAt(group->Schedule, GameTime::Now()).SlotEnd - GameTime::Now());
    return current && timeLeft >= std::chrono::days(current->score() + 1);
}

game::OpenGoals AchievementsManager::GetActiveNormalAchievements() const {
    game::OpenGoals open;
    if (isReady)
        std::ranges::copy_if(normalGoals, std::back_inserter(open),
                             [&](auto* goal) { return IsAchievementActive(*goal); });
    return open;
}

bool AchievementsManager::HasPlayerMissions() const {
    return Feature::IsUnlocked(KnownETs::FeaturePlayerMissions) &&
           !game::CheckFlag(*GameState::Player, skipMissionsFlag);
}

game::OpenGoals AchievementsManager::GetActiveMissionAchievements() const {
    game::OpenGoals open;
    if (isReady && HasPlayerMissions())
        std::ranges::copy_if(missionGoals, std::back_inserter(open),
                             [&](auto* goal) { return IsAchievementActive(*goal); });
    return open;
}

game::OpenGoals AchievementsManager::GetActiveGroupAchievements() const {
    game::OpenGoals open;
    if (!isReady) return open;
    for (const auto& group : groups)
        std::ranges::copy(game::ActiveGoalsIn(*GameState::Player, group.Etid()), std::back_inserter(open));
    return open;
}

int AchievementsManager::CountClaimable() const {
    game::OpenGoals open = GetActiveNormalAchievements();
    std::ranges::copy(GetActiveGroupAchievements(), std::back_inserter(open));
    return int(std::ranges::count_if(open, [&](const auto* goal) {
        return ContentOf(*goal).type() != game::RewardPass &&
               game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward();
    }));
}

// --- Groups

game::GoalGroup* AchievementsManager::FindGroup(int groupEtid) {
    const auto found = std::ranges::find(groups, groupEtid, &game::GoalGroup::Etid);
    return found == groups.end() ? nullptr : &*found;
}

const game::GoalGroup* AchievementsManager::FindOpenGroup(int groupEtid) const {
    const auto found = std::ranges::find(groups, groupEtid, &game::GoalGroup::Etid);
    return found != groups.end() &&
                   game::CheckRequirements(found->Content().requirements(), *GameState::Player, GameTime::Now())
               ? &*found
               : nullptr;
}

platform::Time AchievementsManager::GetNextGoalsTime(const game::GoalGroup& group) const {
    const auto* state = game::FindGroupState(*GameState::Player, group.Etid());
    if (state && state->has_refresh_timestamp() && !game::ActiveGoalsIn(*GameState::Player, group.Etid()).empty())
        return game::ToTime(state->refresh_timestamp());
    return game::PeriodAt(group.Schedule, GameTime::Now()).NextGoalsTime();
}

Task<void> AchievementsManager::SetSchedule(int groupEtid, game::GoalSchedule schedule) {
    if (game::GoalGroup* group = FindGroup(groupEtid)) group->Schedule = schedule;
    if (isReady) co_await RefreshGroups();
}

Task<void> AchievementsManager::RefreshGroups() {
    for (size_t i = 0; i < groups.size(); ++i) {
        const game::GoalGroup& group = groups[i];
        const auto* state = game::FindGroupState(*GameState::Player, group.Etid());
        if (!FindOpenGroup(group.Etid())) {
            if (state) co_await Enqueue(game::CreateRemoveAchievementGroupStateCommand(group.Etid()));
            continue;
        }
        // The goals are due for replacement at the stored time. A time further ahead than `maxWait` was set by a wrong
        // clock, so the goals are replaced now.
        const bool isEmpty = game::ActiveGoalsIn(*GameState::Player, group.Etid()).empty();
        constexpr int tolerance = 3601; // a day has 25 hours when daylight saving time ends
        const std::chrono::seconds maxWait(isEmpty ? group.Schedule.OpenSeconds + group.Schedule.PauseSeconds
                                                   : std::max<std::int64_t>(1, group.Schedule.SlotSeconds) + tolerance);
        const bool isDue = !state || !state->has_refresh_timestamp() ||
                           game::IsOver(game::ToTime(state->refresh_timestamp()), maxWait, GameTime::Now());
        if (group.Schedule.OpenSeconds > 0 && isDue) co_await RefreshGroup(group);
    }
}

Task<void> AchievementsManager::RefreshGroup(game::GoalGroup group) {
    // Claims the rewards of goals that were reached, before other goals replace them.
    std::vector<int> reachedGoals;
    for (const auto* goal : game::ActiveGoalsIn(*GameState::Player, group.Etid()))
        if (game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward())
            reachedGoals.push_back(goal->entity_template_id());
    if (!reachedGoals.empty())
        std::ranges::move(co_await ClaimReachedTiers(std::move(reachedGoals)), std::back_inserter(unshownRewards));
    const auto period = game::PeriodAt(group.Schedule, GameTime::Now());
    if (period.WindowEnd < GameTime::Now()) {
        co_await Enqueue(game::CreateClearAchievementGroupCommand(group.Etid(), period.NextStart));
        co_return;
    }
    const auto goals = game::DrawGoals(*GameState::Player, group, std::max(1, group.Content().num_achievements()),
                                       [&](const EntityTemplate& goal) { return IsAchievementActive(goal); });
    if (!goals.empty())
        co_await Enqueue(game::CreateActivateAchievementGroupCommand(group.Etid(), goals, period.SlotEnd + 1s));
    else if (emptyGroups.insert(group.Etid()).second)
        // This is retried often, so the error is logged only once for each group.
        logger.Error("failed to refresh achievements group, no active achievements, maybe achievements feature is "
                     "locked {}",
                     ET::GetName(*group.Record));
}

std::optional<game::PlayerCommand> AchievementsManager::CreateReplacementCommand(int groupEtid,
                                                                                 std::vector<int> goals) {
    const game::GoalGroup* group = FindGroup(groupEtid);
    if (!group || goals.empty()) return std::nullopt;
    const auto newGoals = game::DrawGoals(*GameState::Player, *group, int(goals.size()),
                                          [&](const EntityTemplate& goal) { return IsAchievementActive(goal); });
    if (newGoals.empty()) return std::nullopt;
    return game::CreateReplaceAchievementsInGroupCommand(groupEtid, goals, newGoals);
}

} // namespace client
