#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"
#include "lobby/login_calendar/DailyLoginCalendarManager.h"
#include "lobby/login_calendar/LoginCalendar.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/Feature.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using namespace std::chrono_literals;
using Calendar = DailyLoginCalendarManager;
using Segment = DailyLoginCalendarSegment;

namespace {

/// Returns the calendar's current day, counted from 0; -1 if no gift was claimed and none can be claimed.
int FindToday() { return Calendar::GetClaimedDays() - (Calendar::ShouldPopCalendar() ? 0 : 1); }

Segment::DayState StateOf(int day) {
    const int today = FindToday();
    using enum Segment::DayState;
    return day < today ? Past : day > today ? Future : Calendar::ShouldPopCalendar() ? TodayLocked : TodayUnlocked;
}

/// Whether the feature is new to the player on this day of the calendar, which must not be a past day. False if the
/// player's turns have unlocked the feature earlier.
bool IsNewOn(int day, int etid) {
    return StateOf(day) == Segment::DayState::Future
               ? !game::CheckFtueFeatureUnlocked(*GameState::Player, etid)
               : !game::WasFeatureUnlockedBeforeToday(GameState::Player->record, etid, GameTime::Now());
}

std::vector<const game::FeatureComponent*> FeaturesUnlockedOn(int day, bool onlyNewOnes) {
    const auto& features = ServiceLocator::FtueUnlockingFeaturesManager->GetFeatureComponentsDaysUnlockDictionary();
    std::vector<const game::FeatureComponent*> unlocked;
    if (const auto found = features.find(day); found != features.end())
        for (const auto& [etid, game] : found->second)
            if (game->has_feature_name() && game->has_feature_icon() && (!onlyNewOnes || IsNewOn(day, etid)))
                unlocked.push_back(game);
    return unlocked;
}

std::string DayText(int day) {
    return Loc::alize(game::Embedded, "day_num", {{"num", FormatNumber(std::max(0, day) + 1)}});
}

/// Returns the large card of the current day.
Segment& LargeCard(const BaseDialog& calendar) { return *calendar.node->Find("TodaysSegment")->Get<Segment>(); }

/// Returns a text for a day on which the player has got a gift, new features or both. Empty if there was neither.
std::string EarnedText(bool hasGift, bool hasFeatures) {
    if (!hasGift && !hasFeatures) return "";
    return Loc::alize(game::Embedded, !hasFeatures ? "daily_login_earned"
                                      : hasGift    ? "daily_login_earned_and_unlocked"
                                                   : "daily_login_unlocked");
}

} // namespace

// --- The card of one day

void Segment::Describe(platform::Description& d) {
    d.Bind<&Segment::BackgroundState, &Segment::Check, &Segment::Reward, &Segment::featureContainer,
           &Segment::featureDetails, &Segment::featureIcons, &Segment::featureBanners, &Segment::featureNames,
           &Segment::featureDescriptions, &Segment::Plaque, &Segment::PlaqueLabel>();
    // Only the small cards in the list have these parts.
    d.Optional<&Segment::DayLabel, &Segment::Connector, &Segment::ConnectorFill>();
}

void Segment::Show(int day, DayState state) {
    constexpr std::array names{"Past", "TodayLocked", "TodayUnlocked", "Future"};
    BackgroundState->SetState(names[std::size_t(state)]);
    Check->SetState(names[std::size_t(state)]);
    SafeSetText(DayLabel, FormatNumber(day + 1));
    PlaqueLabel->SetText(DayText(day));
    SafeSetActive(Connector, day > 0);
    if (ConnectorFill) ConnectorFill->SetScale({1, state == DayState::Future ? 0.f : 1.f, 1});
    Plaque->node->SetActive(false);
    if (state == DayState::TodayLocked) HideGift();
    const auto* reward = game::FindCalendarReward(*GameState::Player, day);
    const bool hasGift = reward && !reward->rewards().empty();
    Reward->node->SetActive(hasGift && Reward->Load(reward->rewards(0)));
    // The large card, which has no DayLabel, shows only the features that are new to the player.
    const auto features = FeaturesUnlockedOn(day, !DayLabel);
    featureContainer->SetActive(!features.empty());
    for (std::size_t i = 0; i < featureDetails.size(); ++i) {
        featureDetails[i]->SetActive(i < features.size());
        if (i >= features.size()) continue;
        SetIcon(featureIcons[i], features[i]->feature_icon());
        if (features[i]->has_feature_tint()) SafeSetColor(featureBanners[i], features[i]->feature_tint());
        featureNames[i]->SetText(Loc::alize(features[i]->feature_name()));
        featureDescriptions[i]->SetText(
            features[i]->has_feature_description() ? Loc::alize(features[i]->feature_description()) : "");
    }
}

void Segment::ConnectTo(const Segment& previous) {
    // Height of the tile with the day number at the top of each card, and the gap between cards.
    constexpr float letter = 128, gap = 16;
    Connector->SetSize({Connector->Size().x, previous.node->Size().y - letter + gap});
}

platform::Tween Segment::FillConnector() { return ScaleTo(*ConnectorFill, 1, {500ms}); }

void Segment::HideGift() {
    if (ConnectorFill) ConnectorFill->SetScale({1, 0, 1});
    Plaque->opacity = 1;
    Plaque->node->SetActive(true);
}

platform::Tween Segment::RevealGift() { return FadeTo(*Plaque, 0, {500ms}); }

// --- The dialog with all days

void DailyLoginCalendarDialog2::Describe(platform::Description& d) {
    using Dialog = DailyLoginCalendarDialog2;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::stateSwitch, &Dialog::CurrentDayLabel, &Dialog::Subtitle, &Dialog::EarnedAndUnlockedLabel,
           &Dialog::List, &Dialog::days, &Dialog::CalendarSegment, &Dialog::OnClaimClicked,
           &Dialog::OnContinueClicked>();
}

platform::Task<bool> DailyLoginCalendarDialog2::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/DailyLoginCalendarDialog2";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void DailyLoginCalendarDialog2::Show() {
    answer = true; // always report that the dialog was shown, so that no other prompt opens after it
    Stats::Count(StatsAction::login_calendar_view_ui, {{StatsProp::day, Calendar::GetClaimedDays() + 1}});
    CalendarSegment->node->SetActive(false);
    ShowCurrentDay();
}

void DailyLoginCalendarDialog2::ShowCurrentDay() {
    Render();
    if (!Calendar::ShouldPopCalendar()) return RenderClaimed("");
    stateSwitch->SetState("new_day");
    WrapErrors(Reveal(Calendar::GetClaimedDays()));
}

void DailyLoginCalendarDialog2::OnFrame() {
    if (const int day = int(segments.size()); day < Calendar::GetNumDays()) {
        // Create one card per frame, because creation is slow.
        auto& copy = Copy(*CalendarSegment->node, days.Get());
        copy.SetActive(true);
        segments.emplace_back(copy.Get<Segment>())->Show(day, StateOf(day));
        if (day + 1 == Calendar::GetNumDays() && stateSwitch->State() == "claimed") ScrollTo(std::max(0, FindToday()));
    }
    for (std::size_t day = 1; day < segments.size(); ++day) segments[day]->ConnectTo(*segments[day - 1]);
    if (isBusy || (stateSwitch->State() == "claimed") != Calendar::ShouldPopCalendar()) return;
    claimedGifts.clear();
    ShowCurrentDay();
}

platform::Task<void> DailyLoginCalendarDialog2::Reveal(int today) {
    const auto isInterrupted = [this] { return stateSwitch->State() != "new_day"; };
    ScrollTo(0);
    co_await platform::Wait(1s);
    while (today >= std::ssize(segments)) co_await platform::NextFrame(); // wait until today's card is created
    if (isInterrupted()) co_return;
    const platform::Ref segment = segments[std::size_t(today)];
    PlayClip("ChestOpen");
    segment->RevealGift();
    LargeCard(*this).RevealGift();
    co_await ScrollTo(std::max(0, today - 1), 1.5s);
    if (isInterrupted()) co_return;
    if (today > 0) co_await segment->FillConnector();
    if (!isInterrupted()) co_await ScrollTo(today, .5s);
}

void DailyLoginCalendarDialog2::Render() {
    const int today = std::max(0, FindToday());
    CurrentDayLabel->SetText(DayText(today));
    LargeCard(*this).Show(today, StateOf(today));
    for (int day = 0; day < std::ssize(segments); ++day) segments[std::size_t(day)]->Show(day, StateOf(day));
    ScrollTo(today);
}

platform::Tween DailyLoginCalendarDialog2::ScrollTo(int day, platform::Seconds length) {
    if (day >= std::ssize(segments)) return {};
    node->LayoutNow();
    const float scrollRange = days->Size().y - List->node->Size().y;
    if (scrollRange <= 0) return {};
    const float middle = days->LocalRect().Top() - days->BoundsOf(*segments[std::size_t(day)]->node).Centre().y;
    const float scrollFraction = std::clamp((middle - List->node->Size().y / 2) / scrollRange, 0.f, 1.f);
    return platform::TweenValue(
        *this, [this] { return List->NormalizedPosition().y; },
        [this](float y) { List->SetNormalizedPosition({0, y}); }, 1 - scrollFraction,
        {length, platform::Ease::InOutCubic});
}

void DailyLoginCalendarDialog2::RenderClaimed(const std::string& earned) {
    stateSwitch->SetState("claimed");
    EarnedAndUnlockedLabel->SetText(earned);
    const bool isComplete = Calendar::GetClaimedDays() >= Calendar::GetNumDays();
    SafeSetText(Subtitle, game::Embedded, isComplete ? "daily_login_complete" : "daily_login_tomorrow");
}

platform::Task<void> DailyLoginCalendarDialog2::Claim() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !Calendar::ShouldPopCalendar()) co_return;
    const int day = Calendar::GetClaimedDays();
    claimedGifts = co_await ServiceLocator::DailyLoginCalendarManager->RewardDailyLogin();
    // Opens the prize wheel if the player has a spin, which may be today's gift.
    co_await PrizeWheelDialog::DisplayOwned();
    if (IsDestroyed()) co_return;
    Render();
    PunchScale(*LargeCard(*this).node, {.06f, .06f, 0}, .5s);
    auto shownGifts = claimedGifts;
    std::erase_if(shownGifts,
                  // leaves out the spin of the prize wheel, which the player has already used
                  [](const auto& gift) { return gift.grant_type() == game::PrizeWheelSpinGrant; });
    WrapErrors(FlyUpText::Play(std::move(shownGifts), {}, true));
    co_await platform::Wait(500ms);
    if (IsDestroyed()) co_return;
    co_await ScrollTo(day + 1, .5s);
    if (!IsDestroyed()) RenderClaimed(EarnedText(!claimedGifts.empty(), !FeaturesUnlockedOn(day, true).empty()));
}

void DailyLoginCalendarDialog2::OnContinueClicked() {
    Close();
    for (const game::Grant& grant : claimedGifts)
        if (grant.grant_type() == game::CollectionTileGrant || grant.grant_type() == game::CollectionAvatarGrant)
            WrapErrors(CosmeticUnlockedDialog::Display(grant.grant_subject_id(), "calendar", true));
}

void DailyLoginCalendarDialog2::OnEscapePressed() {
    if (stateSwitch->State() == "claimed") OnContinueClicked();
}

// --- The card on the home screen

void DailyLoginCalendarCarouselItem::Describe(platform::Description& d) {
    using Card = DailyLoginCalendarCarouselItem;
    CarouselScrollerItem::Describe(d);
    d.Bind<&Card::dayLabel, &Card::stateSwitch, &Card::OnClicked>();
}

void DailyLoginCalendarCarouselItem::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick > 1s) Render();
}

void DailyLoginCalendarCarouselItem::Render() {
    lastTick = platform::MainLoop::Get().RealTime();
    if (!GameState::Player || !ServiceLocator::FtueUnlockingFeaturesManager) return;
    dayLabel->SetText(DayText(FindToday()));
    stateSwitch->SetState(Calendar::ShouldPopCalendar() ? "new_day" : "claimed");
}

void DailyLoginCalendarCarouselItem::OnClicked() { WrapErrors(DailyLoginCalendarDialog2::Display()); }

} // namespace client
