#include "lobby/login_calendar/DailyLoginCalendarManager.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "lobby/login_calendar/LoginCalendar.h"
#include "platform/core/Dates.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

using platform::Task;

namespace {

constexpr int CalendarFeature = game::KnownETs::FeatureDailyLoginCalendar;

enum class Mode { None, OnlyUnlocksFeatures, Full };
Mode GetMode() {
    if (!GameState::Player || !game::HasLoginCalendar(*GameState::Player) || !Feature::IsUnlocked(CalendarFeature))
        return Mode::None;
    const int variant = GetExperimentVariant(ExperimentNames::FeatureDailyLoginCalendar);
    return variant < 1 ? Mode::None : variant == 1 ? Mode::OnlyUnlocksFeatures : Mode::Full;
}

bool IsComplete() { return DailyLoginCalendarManager::GetClaimedDays() >= DailyLoginCalendarManager::GetNumDays(); }
bool IsNewDayAvailable() { return !IsComplete() && game::IsNextCalendarDayDue(*GameState::Player, GameTime::Now()); }

platform::DetachedTask<std::vector<game::Grant>> ClaimDay() {
    auto gifts = co_await ServiceLocator::DailyLoginCalendarManager->RewardDailyLogin();
    if (std::erase_if(gifts, [](const auto& gift) { return gift.grant_type() == game::PrizeWheelSpinGrant; }))
        std::ranges::move(co_await UseOwnedSpins(), std::back_inserter(gifts));
    co_return gifts;
}

/// Whether the calendar has unlocked the feature of this card today. False if the player had the feature before.
bool IsUnlockedToday(HomeCard card) {
    using namespace game::KnownETs;
    static const std::map<HomeCard, int> games{
        {HomeCard::Wordly, FeatureWordly},       {HomeCard::PointsChest, FeaturePointsChest},
        {HomeCard::PickPrize, FeaturePickPrize}, {HomeCard::WordJumble, FeatureWordJumble},
        {HomeCard::Race, FeatureRaceMode},       {HomeCard::BrainChallenge, FeatureDailyBrainChallenge},
        {HomeCard::WackyMode, FeatureWackyMode}};
    const auto game = games.find(card);
    if (game == games.end() || GetMode() != Mode::Full ||
        game::WasFeatureUnlockedBeforeToday(GameState::Player->record, game->second, GameTime::Now()) ||
        game::IsNextCalendarDayDue(*GameState::Player, GameTime::Now()))
        return false;
    const auto* feature = game::FindComponent<game::FeatureComponent>(*GameState::Player, game->second);
    return feature &&
           game::UnlockDayOf(feature->feature_unlock_config()) == DailyLoginCalendarManager::GetClaimedDays();
}

void ReportClaim(const game::Grant& gift) {
    const int subject = gift.grant_subject_id();
    const bool isResource = gift.grant_type() != game::CollectionTileGrant &&
                            gift.grant_type() != game::LeagueBoosterGrant &&
                            gift.grant_type() != game::PrizeWheelSpinGrant;
    const char* name = gift.grant_type() == game::CollectionTileGrant   ? "tile"
                       : gift.grant_type() == game::LeagueBoosterGrant  ? "league_booster"
                       : gift.grant_type() == game::PrizeWheelSpinGrant ? "roulette"
                       : subject == game::KnownETs::Coins               ? "coins"
                       : subject == game::KnownETs::ResourceGems        ? "gems"
                                                                        : "power_up";
    Stats::Count(StatsAction::login_calendar_claim, {{StatsProp::day, DailyLoginCalendarManager::GetClaimedDays()},
                                                     {StatsProp::reward, name},
                                                     {StatsProp::quantity, isResource ? gift.grant_amount() : 1}});
}

} // namespace

int DailyLoginCalendarManager::GetClaimedDays() {
    return std::max(0, GameState::Player->record.daily_login_calendar_state().claimed_day());
}

int DailyLoginCalendarManager::GetNumDays() {
    const auto& featuresByDay =
        ServiceLocator::FtueUnlockingFeaturesManager->GetFeatureComponentsDaysUnlockDictionary();
    int days = featuresByDay.empty() ? 0 : int(featuresByDay.rbegin()->first) + 1;
    while (game::FindCalendarReward(*GameState::Player, days)) ++days;
    return days;
}

bool DailyLoginCalendarManager::ShouldShowLobbyCarouselItem() { return GetMode() == Mode::Full && !IsComplete(); }
bool DailyLoginCalendarManager::ShouldPopCalendar() { return GetMode() == Mode::Full && IsNewDayAvailable(); }

void DailyLoginCalendarManager::Init() { WrapErrors(InitAsync()); }

Task<void> DailyLoginCalendarManager::InitAsync() {
    const game::Player& player = GameState::Player->record;
    if (!player.has_daily_login_calendar_state()) {
        const bool isNew = GameTime::Now() - game::ToTime(player.install_date()) < std::chrono::days(1);
        co_await Enqueue(game::CreateStartLoginCalendarCommand(isNew));
    }
    if (GetMode() == Mode::OnlyUnlocksFeatures && IsNewDayAvailable())
        co_await Enqueue(game::CreateClaimCalendarDayCommand(false));
}

platform::DetachedTask<std::vector<game::Grant>> DailyLoginCalendarManager::RewardDailyLogin() {
    if (!ShouldPopCalendar()) co_return std::vector<game::Grant>();
    const auto result = co_await Enqueue(game::CreateClaimCalendarDayCommand());
    const auto& grants = result.generic_grants_command_result().grants();
    if (!grants.empty()) ReportClaim(grants[0]);
    co_return std::vector<game::Grant>(grants.begin(), grants.end());
}

void DailyLoginCalendarManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    if (GetMode() != Mode::Full) return;
    const game::LivePlayer& player = *GameState::Player;
    const auto& state = player.record.daily_login_calendar_state();
    const std::chrono::hours hour(game::Tuning(player).daily_login_calendar_notif_hour_local());
    const auto now = GameTime::Now();
    platform::Time notificationTime = platform::NextClockTime(now, hour);
    if (state.has_next_claim_time() && game::ToTime(state.next_claim_time()) > now)
        notificationTime = game::ToTime(state.next_claim_time()) + hour;
    for (int day = state.claimed_day(); game::FindCalendarReward(player, day);
         ++day, notificationTime += std::chrono::days(1))
        schedule(notificationTime, "", Loc::alize(game::Notifications, "daily_calendar_notif"));
}

void RegisterLoginCalendar(Features& features) {
    using Manager = DailyLoginCalendarManager;
    game::AddLoginCalendarCommands(*features.commands);
    features.Manager(ServiceLocator::DailyLoginCalendarManager);
    features.Widget<DailyLoginCalendarSegment>();
    features.Layout<DailyLoginCalendarDialog2>("UI/Dialogs/DailyLoginCalendarDialog2");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<DailyLoginCalendarCarouselItem>(HomeCard::LoginCalendar, "UI/Carousel/DailyLoginCalendarCarouselItem",
                                                  &Manager::ShouldShowLobbyCarouselItem);
    HomeCards::Get().SetRank(HomeCard::LoginCalendar, [] {
        return ServiceLocator::DailyLoginCalendarManager->ShouldPopCalendar() ? HomeCards::Claimable
                                                                              : HomeCards::Inactive;
    });
    HomeCards::Get().isUnlockedToday = &IsUnlockedToday;
    AddDueRewards(HomePrompt::LoginCalendar, [] {
        std::vector<DueReward> due;
        if (Manager::ShouldPopCalendar())
            due.push_back(
                {"Art/Icons/Calendar", Loc::alize("calendar_title"), &ClaimDay, &DailyLoginCalendarDialog2::Display});
        if (FindOwnedSpin())
            due.push_back({"Art/Icons/Wheel", Loc::alize(game::Shop, "prize_wheel_header"), &UseOwnedSpins,
                           &PrizeWheelDialog::DisplayOwned});
        return due;
    });
    home.AddDestination(CalendarFeature, [](auto&) {
        if (Manager::ShouldShowLobbyCarouselItem()) WrapErrors(DailyLoginCalendarDialog2::Display());
    });
    PlannedPrompts::Get().Add(CalendarFeature, {.isAvailable = [](auto&) { return Manager::ShouldPopCalendar(); },
                                                .show = &DailyLoginCalendarDialog2::Display,
                                                .isRateLimited = false,
                                                .after = AfterPrompt::Nothing});
    LocalNotifManager::Get().Add({.StatsId = "daily_login_calendar",
                                  .Schedule =
                                      [](const ScheduleReminder& schedule) {
                                          if (ServiceLocator::DailyLoginCalendarManager)
                                              ServiceLocator::DailyLoginCalendarManager->ScheduleLocalNotifications(
                                                  schedule);
                                      },
                                  .Feature = CalendarFeature});
}

} // namespace client
