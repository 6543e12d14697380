#include "progression/reward_pass/RewardPassManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/core/Dates.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassView.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/tabs/RewardPassTabContent.h"
#include "ui/tabs/TabButton.h"

namespace client {

using platform::Errand;
using platform::Task;
using Grants = std::vector<game::Grant>;

namespace {

bool HasTimer() { return GetExperimentVariant(ExperimentNames::RewardPassNoTimer) < 1; }
RewardPassManager* Pass() { return ServiceLocator::RewardPass.get(); }
bool IsPassActive() { return Pass() && Pass()->IsActive(); }

Grants GivenBy(const game::PlayerCommandResult& result) {
    const auto& given = result.generic_grants_command_result().grants();
    return {given.begin(), given.end()};
}

} // namespace

bool RewardPassManager::IsUnlocked() const {
    return GameState::Player && Feature::IsUnlocked(KnownETs::FeatureRewardPass);
}
bool RewardPassManager::IsActive() const {
    const auto* season = IsUnlocked() ? GetEventInstance() : nullptr;
    return season && !season->HasEnded();
}

/// The events are sorted by their end.
const EventInstance* RewardPassManager::GetEventInstance() const {
    const auto& social = ServiceLocator::Social;
    const EventInstance* last = nullptr;
    if (!social || !social->Events) return last;
    for (const EventInstance& event : social->Events->Catalog()) {
        if (event.Scope != "RewardPass" || !event.HasStarted()) continue;
        if (!event.HasEnded()) return &event;
        last = &event;
    }
    return last;
}

const EventInstance* RewardPassManager::GetNextEventInstance() const {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return nullptr;
    for (const EventInstance& event : social->Events->Catalog())
        if (event.Scope == "RewardPass" && !event.HasStarted()) return &event;
    return nullptr;
}

std::int64_t RewardPassManager::GetEventInstanceId() const {
    const auto* season = GetEventInstance();
    return season ? season->UniqueId : 0;
}
const game::RewardPassState& RewardPassManager::GetState() const {
    return game::PassOf(GameState::Player->record, GetEventInstanceId());
}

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

Errand<Grants> RewardPassManager::ClaimTierRewards(int tierIndex, bool premium) {
    const auto season = GetEventInstanceId();
    if (season == 0) co_return Grants();
    auto given = GivenBy(co_await Enqueue(game::CreateRewardPassClaimRewardsCommand(season, tierIndex, premium)));
    LogClaimed(given, tierIndex);
    co_return given;
}

Errand<Grants> RewardPassManager::ClaimAll() {
    const int last = game::PassContent(*GameState::Player).tiers_size() - 1;
    Grants all = co_await ClaimTierRewards(last, false);
    for (auto& grant : co_await ClaimTierRewards(last, true)) all.push_back(std::move(grant));
    co_return all;
}

void RewardPassManager::LogClaimed(const Grants& given, int tierIndex) const {
    if (given.empty()) return;
    Stats::Count(
        StatsAction::pass_unlock_checkpoint,
        {{StatsProp::level, tierIndex + 1}, {StatsProp::type, GetState().purchased_premium() ? "paid" : "free"}});
    for (const auto& grant : given)
        if (grant.grant_type() == game::CollectionTileGrant)
            Stats::Count(StatsAction::pass_get_cosmetic,
                         {{StatsProp::type, "tile"}, {StatsProp::cosmetic_id, ET::GetName(grant.grant_subject_id())}});
}

// --- Challenges

std::vector<const game::EntityTemplate*> RewardPassManager::GetActiveAchievements() const {
    std::vector<const game::EntityTemplate*> found;
    for (const auto& group : game::PassContent(*GameState::Player).achievement_groups())
        for (const auto* challenge : game::GoalsUpIn(*GameState::Player, group.achievement_group_etid()))
            found.push_back(challenge);
    return found;
}

int RewardPassManager::GetNumClaimableAchievements() const {
    if (IsRewardPassComplete()) return 0;
    return int(std::ranges::count_if(GetActiveAchievements(), [](const auto* challenge) {
        return game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).HasReward();
    }));
}

std::optional<game::Time> RewardPassManager::GetNextChallengesTime() const {
    std::optional<game::Time> next;
    for (const auto& group : game::PassContent(*GameState::Player).achievement_groups())
        if (const auto* open = ServiceLocator::Achievements->FindOpenGroup(group.achievement_group_etid()))
            if (const auto at = ServiceLocator::Achievements->GetNextGoalsTime(*open); !next || at < *next) next = at;
    return next;
}

Task<bool> RewardPassManager::SkipChallenge(int achievementEtid) {
    const auto* challenge = ET::Get(achievementEtid);
    if (!challenge || game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).HasReward()) co_return false;
    const int group = challenge->components().achievement().achievement_group_etid();
    PaidOffer skip = OfferForCoins(
        [] { return std::optional(ResourcePrice{game::PassContent(*GameState::Player).skip_cost()}); }, "rp_skip");
    const auto replacement = ServiceLocator::Achievements->DrawReplacement(group, {achievementEtid});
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
    if (setUpFor == GetEventInstanceId() || !IsUnlocked() || !ServiceLocator::Achievements->IsReady()) return;
    WrapErrors(Setup());
}

Task<void> RewardPassManager::Setup() {
    const BusyScope busy(isSettingUp);
    const auto season = GetEventInstanceId();
    if (!busy || season == 0) co_return;
    setUpFor = season;
    const auto& record = GameState::Player->record;
    if (!record.has_reward_pass_state() || record.reward_pass_state().event_id() != season) {
        handedOut = GivenBy(co_await Enqueue(game::CreateRewardPassResetCommand(season)));
        if (!handedOut.empty()) HomeEntries::Get().promptIsDue();
    }
    co_await SyncAchievementGroups();
}

/// The challenges run over the season, and wait for the next one.
Task<void> RewardPassManager::SyncAchievementGroups() {
    const auto* season = GetEventInstance();
    if (!season || IsRewardPassComplete()) co_return;
    const auto start = std::int64_t(platform::ToUnixTime(season->StartsOn)),
               end = std::int64_t(platform::ToUnixTime(season->EndsOn));
    const auto* next = GetNextEventInstance();
    const auto pause = next ? std::int64_t(platform::ToUnixTime(next->StartsOn)) - end : 0;
    const auto groups = game::PassContent(*GameState::Player).achievement_groups();
    for (const auto& group : groups)
        co_await ServiceLocator::Achievements->SetSchedule(group.achievement_group_etid(),
                                                           {start, end - start, std::max<std::int64_t>(0, pause),
                                                            HasTimer() ? group.achievement_duration() : end - start});
}

void RewardPassManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    if (!IsUnlocked()) return;
    using std::chrono::days, std::chrono::hours;
    /// At ten in the morning of that day, or of the next.
    const auto remind = [&](game::Time from, game::Time until, std::string_view key) {
        auto at = MomentOfLocalTime(platform::GetStartOfDay(LocalTimeOf(from)) + hours(10));
        if (at < from) at = MomentOfLocalTime(platform::GetStartOfDay(LocalTimeOf(from)) + hours(34));
        if (at <= GameTime::Now() || at >= until) return;
        const auto left = std::chrono::ceil<hours>(until - at).count();
        schedule(at, "", Loc::alize(game::Notifications, key, {{"hours", std::to_string(left)}}));
    };
    if (!IsActive() || IsRewardPassComplete()) {
        if (const auto* next = GetNextEventInstance()) remind(next->StartsOn, next->EndsOn, "reward_pass_event_start");
        return;
    }
    const auto end = GetEventInstance()->EndsOn;
    remind(end - days(7), end, "reward_pass_ending_7_days");
    remind(end - days(3), end, "reward_pass_ending_3_days");
    remind(end - days(1), end, "reward_pass_ending_1_day");
    if (const auto next = GetNextChallengesTime(); next && HasTimer())
        remind(*next, end - hours(1), "reward_pass_new_challenge");
}

// --- The game around it

void RegisterRewardPass(Features& features) {
    game::AddRewardPassCommands(*features.commands);
    game::CurrentPassEvent = [] { return Pass() ? Pass()->GetEventInstanceId() : 0; };
    game::PastPassTiles = [] {
        return ServiceLocator::CosmeticsManager ? ServiceLocator::CosmeticsManager->GetPastTiles() : std::vector<int>();
    };
    game::FeatureHooks::IsRewardPassActive = &IsPassActive;
    AchievementsManager::PassTimeLeft = [] {
        return IsPassActive() ? std::optional(Pass()->GetEventInstance()->EndsOn - GameTime::Now())
                              : std::optional<platform::TimeSpan>();
    };
    RewardPassTabContent::LogViewUI = [](const std::string& source) {
        Stats::Count(StatsAction::pass_view_ui, {{StatsProp::score, source}});
    };
    features.Manager(ServiceLocator::RewardPass);

    HomeEntries& home = HomeEntries::Get();
    home.Show<TabButton>(HomeTab::RewardPass, "UI/Lobby/Tabs/RewardPass", &IsPassActive);
    home.Show<RewardPassCarouselItem>(HomeCard::RewardPass, "UI/RewardPass/RewardPassCarouselItem",
                                      [] { return IsPassActive() && !Pass()->IsRewardPassComplete(); });
    home.Destination(KnownETs::FeatureRewardPass,
                     [](const std::string& source) { HomeEntries::Get().tabIsWanted("REWARDPASS", source); });
    AddDueRewards(HomePrompt::EndedRewardPass, [] {
        std::vector<DueReward> due;
        if (!Pass() || !Pass()->IsUnlocked()) return due;
        const auto add = [&](auto claim) {
            due.push_back({"Art/Icons/PassKey", Loc::alize("reward_pass_ended"), std::move(claim)});
        };
        if (Pass()->HasHandedOut())
            add([]() -> Errand<Grants> { co_return Pass()->TakeHandedOut(); });
        else if (!IsPassActive() && !Pass()->UnclaimedRewards().empty())
            add([] { return Pass()->ClaimAll(); });
        return due;
    });
    LocalNotifManager::Get().Add({"reward_pass", "ending",
                                  [](const ScheduleReminder& schedule) {
                                      if (Pass()) Pass()->ScheduleLocalNotifications(schedule);
                                  },
                                  KnownETs::FeatureRewardPass});

    features.Widget<PassChallengeCell>();
    features.Widget<PassTierCell>();
    features.Widget<RewardPassTabBadge>();
    features.Widget<RewardPassView>();
    features.Layout<RewardPassPurchaseDialog>("UI/RewardPass/RewardPassPurchaseDialog");
}

} // namespace client
