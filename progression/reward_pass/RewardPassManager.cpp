#include "progression/reward_pass/RewardPassManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/GoalStates.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassView.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/places/HomeCards.h"
#include "ui/tabs/RewardPassTabContent.h"
#include "ui/tabs/TabButton.h"

namespace client {

using platform::DetachedTask;
using platform::Task;
using Grants = std::vector<game::Grant>;

namespace {

bool IsPassActive() { return ServiceLocator::RewardPass && Pass().IsActive(); }

int GroupOf(const game::EntityTemplate& challenge) {
    return challenge.components().achievement().achievement_group_etid();
}
bool IsDaily(int groupEtid) { return ET::GetName(groupEtid).find("daily") != std::string::npos; }
std::string KindOf(const game::EntityTemplate& challenge) { return IsDaily(GroupOf(challenge)) ? "daily" : "weekly"; }

/// Returns the first time after `from` at which it is `hour` o'clock in the player's time zone. None if that time is in
/// the past, or not before `until`.
std::optional<game::Time> FindReminderTime(game::Time from, int hour, game::Time until) {
    const auto day = platform::GetStartOfDay(platform::ToLocalTime(from));
    auto reminderTime = platform::FromLocalTime(day + std::chrono::hours(hour));
    if (reminderTime < from) reminderTime = platform::FromLocalTime(day + std::chrono::hours(hour + 24));
    return reminderTime > GameTime::Now() && reminderTime < until ? std::optional(reminderTime) : std::nullopt;
}

Grants GrantsOf(const game::PlayerCommandResult& result) {
    const auto& grants = result.generic_grants_command_result().grants();
    return {grants.begin(), grants.end()};
}

} // namespace

void RewardPassManager::Init() {
    GameState::Player->events.On<game::AchievementScoredModelEvent>(*this, [](const auto& scored) {
        const auto* goal = ET::Get(scored.entity_template_id());
        if (goal && goal->components().achievement().type() == game::RewardPass &&
            game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward())
            Stats::Count(StatsAction::pass_complete_challenge,
                         {{StatsProp::type, KindOf(*goal)}, {StatsProp::challenge_id, ET::GetName(*goal)}});
    });
}

bool RewardPassManager::HasTimer() { return GetExperimentVariant(ExperimentNames::RewardPassNoTimer) < 1; }

bool RewardPassManager::IsUnlocked() const {
    return GameState::Player && Feature::IsUnlocked(KnownETs::FeatureRewardPass);
}
bool RewardPassManager::IsActive() const {
    const auto* season = IsUnlocked() ? GetEventInstance() : nullptr;
    return season && !season->HasEnded();
}

/// Returns the running season. If no season is running, returns the season that ended last. The service's events are
/// sorted by their end.
const EventInstance* RewardPassManager::GetEventInstance() const {
    const auto& social = ServiceLocator::Social;
    const EventInstance* lastSeason = nullptr;
    if (!social || !social->Events) return lastSeason;
    for (const EventInstance& event : social->Events->Catalog()) {
        if (event.Type != EventType::RewardPass || !event.HasStarted()) continue;
        if (!event.HasEnded()) return &event;
        lastSeason = &event;
    }
    return lastSeason;
}

const EventInstance* RewardPassManager::GetNextEventInstance() const {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return nullptr;
    for (const EventInstance& event : social->Events->Catalog())
        if (event.Type == EventType::RewardPass && !event.HasStarted()) return &event;
    return nullptr;
}

std::int64_t RewardPassManager::GetEventInstanceId() const {
    const auto* season = GetEventInstance();
    return season ? season->UniqueId : 0;
}
const game::RewardPassState& RewardPassManager::GetState() const {
    return game::PassOf(GameState::Player->record, GetEventInstanceId());
}

const game::RewardPassComponent& RewardPassManager::GetContent() const { return game::PassContent(*GameState::Player); }

int RewardPassManager::GetCurrencyAmount() const {
    return game::GetResourceValue(*GameState::Player, KnownETs::RewardPassResource, GameTime::Now());
}
int RewardPassManager::GetCurrentTierIndex() const {
    return game::GetCurrentTierIndex(*GameState::Player, GetEventInstanceId(), GameTime::Now());
}
bool RewardPassManager::IsRewardPassComplete() const {
    return GetState().claimed_normal_tier_index() + 1 >= game::PassContent(*GameState::Player).tiers_size();
}
Grants RewardPassManager::UnclaimedRewards() const {
    const auto season = GetEventInstanceId();
    return season ? game::UnclaimedPassRewards(*GameState::Player, season, GameTime::Now()) : Grants();
}

DetachedTask<Grants> RewardPassManager::ClaimTierRewards(int tierIndex, bool premium) {
    const auto season = GetEventInstanceId();
    if (season == 0) co_return Grants();
    auto grants = GrantsOf(co_await Enqueue(game::CreateRewardPassClaimRewardsCommand(season, tierIndex, premium)));
    const auto& state = GetState(); // contains the claimed tier, which may be lower than `tierIndex`
    LogClaimed(grants, premium ? state.claimed_premium_tier_index() : state.claimed_normal_tier_index());
    co_return grants;
}

DetachedTask<Grants> RewardPassManager::ClaimAll() {
    const int lastTier = game::PassContent(*GameState::Player).tiers_size() - 1;
    Grants rewards = co_await ClaimTierRewards(lastTier, false);
    for (auto& grant : co_await ClaimTierRewards(lastTier, true)) rewards.push_back(std::move(grant));
    co_return rewards;
}

void RewardPassManager::LogClaimed(const Grants& grants, int tierIndex) const {
    if (grants.empty()) return;
    Stats::Count(
        StatsAction::pass_unlock_checkpoint,
        {{StatsProp::level, tierIndex + 1}, {StatsProp::type, GetState().purchased_premium() ? "paid" : "free"}});
    for (const auto& grant : grants)
        if (grant.grant_type() == game::CollectionTileGrant)
            Stats::Count(StatsAction::pass_get_cosmetic,
                         {{StatsProp::type, "tile"}, {StatsProp::cosmetic_id, ET::GetName(grant.grant_subject_id())}});
}

// --- Challenges

std::vector<const game::EntityTemplate*> RewardPassManager::GetActiveAchievements() const {
    std::vector<const game::EntityTemplate*> found;
    for (const auto& group : game::PassContent(*GameState::Player).achievement_groups())
        for (const auto* challenge : game::ActiveGoalsIn(*GameState::Player, group.achievement_group_etid()))
            found.push_back(challenge);
    return found;
}

int RewardPassManager::GetNumClaimableAchievements() const {
    if (IsRewardPassComplete()) return 0;
    return int(std::ranges::count_if(GetActiveAchievements(), [](const auto* challenge) {
        return game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).HasReward();
    }));
}

std::vector<PassChallenge> RewardPassManager::GetChallenges() const {
    std::vector<PassChallenge> challenges;
    if (IsRewardPassComplete()) return challenges;
    const game::LivePlayer& player = *GameState::Player;
    for (const auto& group : game::PassContent(player).achievement_groups()) {
        const auto* openGroup = ServiceLocator::Achievements->FindOpenGroup(group.achievement_group_etid());
        for (const auto* goal : openGroup ? game::ActiveGoalsIn(player, openGroup->Etid()) : game::OpenGoals())
            if (!game::TrackOf(player, *goal, GameTime::Now()).IsComplete())
                challenges.push_back({goal, ServiceLocator::Achievements->GetNextGoalsTime(*openGroup),
                                      !game::CheckFlag(player, game::SeenFlagOf(player, goal->entity_template_id()))});
    }
    std::ranges::stable_sort(challenges, {}, &PassChallenge::Until);
    return challenges;
}

void RewardPassManager::SetAchievementsSeen() {
    std::vector<game::PlayerCommand> commands;
    for (const auto& challenge : GetChallenges())
        if (challenge.IsNew)
            commands.push_back(game::CreateSetFlagCommand(
                game::SeenFlagOf(*GameState::Player, challenge.Record->entity_template_id()), 1));
    if (!commands.empty()) WrapErrors(EnqueueTogether(std::move(commands)));
}

std::optional<game::Time> RewardPassManager::GetNextChallengesTime() const {
    std::optional<game::Time> next;
    for (const auto& group : game::PassContent(*GameState::Player).achievement_groups())
        if (const auto* openGroup = ServiceLocator::Achievements->FindOpenGroup(group.achievement_group_etid()))
            if (const auto start = ServiceLocator::Achievements->GetNextGoalsTime(*openGroup); !next || start < *next)
                next = start;
    return next;
}

DetachedTask<Grants> RewardPassManager::ClaimChallenge(int achievementEtid) {
    const auto* challenge = ET::Get(achievementEtid);
    if (!challenge) co_return Grants();
    std::vector<game::PlayerCommand> extraCommands;
    if (!HasTimer() && game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).HasReward())
        if (auto next = ServiceLocator::Achievements->CreateReplacementCommand(GroupOf(*challenge), {achievementEtid}))
            extraCommands.push_back(std::move(*next));
    Grants keys = co_await ClaimReachedTiers({achievementEtid}, std::move(extraCommands));
    if (!keys.empty())
        Stats::Count(StatsAction::pass_claim_challenge, {{StatsProp::type, KindOf(*challenge)},
                                                         {StatsProp::challenge_id, ET::GetName(*challenge)},
                                                         {StatsProp::pass_currency_claimed, keys[0].grant_amount()}});
    co_return keys;
}

Task<bool> RewardPassManager::SkipChallenge(int achievementEtid) {
    const auto* challenge = ET::Get(achievementEtid);
    if (!Contains(GetActiveAchievements(), challenge) ||
        game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).HasReward())
        co_return false;
    PaidOffer skip = OfferForCoins(
        [] { return std::optional(ResourcePrice{game::PassContent(*GameState::Player).skip_cost()}); }, "rp_skip");
    const auto replacement =
        ServiceLocator::Achievements->CreateReplacementCommand(GroupOf(*challenge), {achievementEtid});
    if (!replacement) co_return false;
    skip.Buy = [pay = skip.Buy, replacement](ResourcePrice price) {
        auto commands = pay(price);
        commands.push_back(*replacement);
        return commands;
    };
    co_return bool(co_await Pay(std::move(skip)));
}

// --- Seasons

void RewardPassManager::Update() {
    if (preparedSeason == GetEventInstanceId() || !IsUnlocked() || !ServiceLocator::Achievements->IsReady()) return;
    WrapErrors(Setup());
}

Task<void> RewardPassManager::Setup() {
    const ReentrancyGuard guard(isSettingUp);
    const auto season = GetEventInstanceId();
    if (!guard || season == 0) co_return;
    preparedSeason = season;
    const auto& record = GameState::Player->record;
    const bool isNew = record.reward_pass_state().event_id() != season;
    if (isNew) { // claims completed challenges first, so that the keys they give count for the old season
        std::vector<int> challenges;
        for (const auto* challenge : GetActiveAchievements()) challenges.push_back(challenge->entity_template_id());
        co_await ClaimReachedTiers(std::move(challenges));
    }
    if (isNew || game::HasPassForNextSeason(record)) {
        leftoverRewards = GrantsOf(co_await Enqueue(game::CreateRewardPassResetCommand(season)));
        if (!leftoverRewards.empty()) HomeEntries::Get().promptBecameDue();
    }
    co_await SyncAchievementGroups();
}

/// Sets the schedules of the challenges, so that they run during the season and pause until the next one.
Task<void> RewardPassManager::SyncAchievementGroups() {
    const auto* season = GetEventInstance();
    if (!season || IsRewardPassComplete()) co_return;
    const auto start = std::int64_t(platform::ToUnixTime(season->StartsOn)),
               end = std::int64_t(platform::ToUnixTime(season->EndsOn));
    const auto* next = GetNextEventInstance();
    const auto pauseSeconds = next ? std::int64_t(platform::ToUnixTime(next->StartsOn)) - end : 0;
    const auto groups = game::PassContent(*GameState::Player).achievement_groups();
    for (const auto& group : groups)
        co_await ServiceLocator::Achievements->SetSchedule(group.achievement_group_etid(),
                                                           {start, end - start, std::max<std::int64_t>(0, pauseSeconds),
                                                            HasTimer() ? group.achievement_duration() : end - start});
}

// --- Local notifications

void RewardPassManager::ScheduleSeasonStartReminder(const ScheduleReminder& schedule) const {
    const auto* next = IsUnlocked() && (!IsActive() || IsRewardPassComplete()) ? GetNextEventInstance() : nullptr;
    if (const auto reminderTime = next ? FindReminderTime(next->StartsOn, 10, next->EndsOn) : std::nullopt)
        schedule(*reminderTime, "", Loc::alize(game::Notifications, "reward_pass_event_start"));
}

void RewardPassManager::ScheduleSeasonEndReminders(const ScheduleReminder& schedule) const {
    if (!IsActive() || IsRewardPassComplete()) return;
    constexpr std::pair<int, const char*> texts[] = {
        {7, "reward_pass_ending_7_days"}, {3, "reward_pass_ending_3_days"}, {1, "reward_pass_ending_1_day"}};
    const auto end = GetEventInstance()->EndsOn;
    for (const auto& [days, key] : texts)
        if (const auto reminderTime = FindReminderTime(end - std::chrono::days(days), 10, end)) {
            const auto hoursLeft = std::chrono::ceil<std::chrono::hours>(end - *reminderTime).count();
            schedule(*reminderTime, "", Loc::alize(game::Notifications, key, {{"hours", std::to_string(hoursLeft)}}));
        }
}

/// Schedules notifications about new challenges. Those about daily challenges are only for players who have completed a
/// daily challenge today.
void RewardPassManager::ScheduleChallengeReminders(const ScheduleReminder& schedule) const {
    if (!IsActive() || IsRewardPassComplete() || !HasTimer()) return;
    const game::LivePlayer& player = *GameState::Player;
    std::set<game::Time> planned;
    for (const auto& group : game::PassContent(player).achievement_groups()) {
        const auto* openGroup = ServiceLocator::Achievements->FindOpenGroup(group.achievement_group_etid());
        const auto activeGoals = openGroup ? game::ActiveGoalsIn(player, openGroup->Etid()) : game::OpenGoals();
        const bool hasFinished = std::ranges::any_of(
            activeGoals, [&](auto* goal) { return game::TrackOf(player, *goal, GameTime::Now()).IsComplete(); });
        if (activeGoals.empty() || (IsDaily(openGroup->Etid()) && !hasFinished)) continue;
        const auto reminderTime = FindReminderTime(ServiceLocator::Achievements->GetNextGoalsTime(*openGroup), 9,
                                                   GetEventInstance()->EndsOn - std::chrono::hours(1));
        if (reminderTime && planned.insert(*reminderTime).second)
            schedule(*reminderTime, "", Loc::alize(game::Notifications, "reward_pass_new_challenge"));
    }
}

// --- Hooks into the rest of the game

namespace {

std::vector<DueReward> FindDueRewards() {
    const auto makeDueRewards = [](auto claim, std::function<Task<bool>()> openOwnDialog = {}) {
        return std::vector<DueReward>{
            {"Art/Icons/PassKey", Loc::alize("reward_pass_ended"), std::move(claim), std::move(openOwnDialog)}};
    };
    if (ServiceLocator::RewardPass && Pass().HasLeftoverRewards())
        return makeDueRewards([]() -> DetachedTask<Grants> { co_return Pass().TakeLeftoverRewards(); });
    if (ServiceLocator::RewardPass && Pass().IsOver() && !Pass().UnclaimedRewards().empty())
        return makeDueRewards([] { return Pass().ClaimAll(); }, [] { return RewardPassEventOverDialog::Display(); });
    return {};
}

/// Returns the progress of the challenges that the turn has advanced. Returns at most three, the most complete first.
std::vector<TurnProgress> ProgressOfChallenges(const TurnSummary&) {
    std::vector<TurnProgress> progressBars;
    if (!IsPassActive() || Pass().IsRewardPassComplete()) return progressBars;
    for (const auto* challenge : Pass().GetActiveAchievements())
        if (auto progress = ProgressOfTurn(*challenge)) {
            progress->Icon = "Art/Icons/PassKey";
            progress->Text = DescribeGoal(*challenge);
            progressBars.push_back(std::move(*progress));
        }
    std::ranges::stable_sort(progressBars, std::greater(), [](const auto& bar) { return double(bar.Now) / bar.Goal; });
    if (progressBars.size() > 3) progressBars.resize(3);
    return progressBars;
}

} // namespace

void RegisterRewardPass(Features& features) {
    game::AddRewardPassCommands(*features.commands);
    game::CurrentPassEvent = [] { return IsPassActive() ? Pass().GetEventInstanceId() : 0; };
    game::CurrentPassEnd = [] { return IsPassActive() ? Pass().GetEventInstance()->EndsOn : game::Time::max(); };
    OwesEventPrize[EventType::RewardPass] = [](const EventInstance& event) {
        return !game::UnclaimedPassRewards(*GameState::Player, event.UniqueId, GameTime::Now()).empty();
    };
    game::PastPassTiles = [] {
        return ServiceLocator::CosmeticsManager ? ServiceLocator::CosmeticsManager->GetPastTiles() : std::vector<int>();
    };
    game::FeatureHooks::IsRewardPassActive = &IsPassActive;
    AchievementsManager::PassTimeLeft = [] {
        return IsPassActive() ? std::optional(Pass().GetEventInstance()->EndsOn - GameTime::Now())
                              : std::optional<platform::TimeSpan>();
    };
    RewardPassTabContent::LogViewUI = [](const std::string& source) {
        Stats::Count(StatsAction::pass_view_ui, {{StatsProp::score, source}});
    };
    features.Manager(ServiceLocator::RewardPass);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::RewardPass, &RewardPassManager::Update);

    HomeEntries& home = HomeEntries::Get();
    // While the service is unreachable, the season is unknown, but the tab stays visible.
    home.AddEntry<TabButton>(HomeTab::RewardPass, "UI/Lobby/Tabs/RewardPass", [] {
        return ServiceLocator::RewardPass && Pass().IsUnlocked() &&
               (Pass().GetEventInstance() || !UnreachableHost().empty());
    });
    home.AddEntry<RewardPassCarouselItem>(HomeCard::RewardPass, "UI/RewardPass/RewardPassCarouselItem",
                                          [] { return IsPassActive() && !Pass().IsRewardPassComplete(); });
    HomeCards::Get().SetRank(HomeCard::RewardPass, [] {
        const bool hasRewards = Pass().GetNumClaimableAchievements() > 0 || !Pass().UnclaimedRewards().empty();
        return hasRewards ? HomeCards::Claimable : HomeCards::Inactive;
    });
    home.AddDestination(KnownETs::FeatureRewardPass, [](const std::string& source) {
        if (source == "feature_popup") Stats::Count(StatsAction::pass_new_feature_popup);
        HomeEntries::Get().tabRequested("REWARDPASS", source);
    });
    AddDueRewards(HomePrompt::EndedRewardPass, &FindDueRewards);

    TurnProgressBars::AddSeveral(TurnProgressBars::RewardPass, &ProgressOfChallenges);
    const auto addReminder = [](const char* kind,
                                void (RewardPassManager::*scheduleMethod)(const ScheduleReminder&) const,
                                std::chrono::hours holdsFor = std::chrono::hours(24)) {
        LocalNotifManager::Get().Add({"reward_pass", kind,
                                      [scheduleMethod](const ScheduleReminder& schedule) {
                                          if (ServiceLocator::RewardPass) (Pass().*scheduleMethod)(schedule);
                                      },
                                      KnownETs::FeatureRewardPass, holdsFor});
    };
    addReminder("new", &RewardPassManager::ScheduleSeasonStartReminder);
    addReminder("ending", &RewardPassManager::ScheduleSeasonEndReminders, std::chrono::hours(4));
    addReminder("new_challenge", &RewardPassManager::ScheduleChallengeReminders);

    features.Widget<RewardPassAchievementUI>();
    features.Widget<RewardPassAchievementScroller>();
    features.Widget<RewardPassRewardItem>();
    features.Widget<RewardPassScroller>();
    features.Widget<RewardPassTabBadge>();
    features.Widget<RewardPassView>();
    features.Layout<RewardPassHelpDialog>("UI/RewardPass/RewardPassHelpDialog");
    features.Layout<RewardPassPurchaseDialog>("UI/RewardPass/RewardPassPurchaseDialog");
    features.Layout<RewardPassPurchaseDialog>("UI/RewardPass/RewardPassUpSellDialog");
    features.Layout<RewardPassCelebrationSplash>("UI/RewardPass/RewardPassCelebrationSplash");
    features.Layout<RewardPassEventOverDialog>("UI/RewardPass/RewardPassEventOverDialog");
}

RewardPassManager& Pass() { return *ServiceLocator::RewardPass; }

} // namespace client
