#include "modes/events/EventDialog.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"
#include "state/Grants.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

namespace {

constexpr const char *rankingLayout = "UI/Events/EventDetailsDialog",
                     *notJoinedLayout = "UI/Events/EventNotRegisteredDialog",
                     *goalsLayout = "UI/Events/SoloEventDetailsDialog";

} // namespace

Task<void> OpenEvent(EventInstance event) {
    const EventPresentation presentation = event.Presentation;
    if (const auto opener = EventOpeners.find(event.Type); opener != EventOpeners.end()) {
        co_await opener->second(event);
    } else if (!event.HasStarted()) {
        co_await EventDialog::Display(event, presentation.TutorialPrefab.empty() ? notJoinedLayout
                                                                                 : presentation.TutorialPrefab);
    } else if (RulesOf(event.Type).Prizes == PrizesFor::Goals) {
        co_await EventDialog::Display(event,
                                      presentation.DialogPrefab.empty() ? goalsLayout : presentation.DialogPrefab);
    } else if (presentation.UseLeaderboardHybrid) {
        co_await LeaderboardDialog::Display("event", event);
    } else {
        co_await EventDialog::Display(event,
                                      EventService().HasRegistered(event.UniqueId) ? rankingLayout : notJoinedLayout);
    }
}

Task<bool> EventDialog::Display(EventInstance event, std::string layout) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, EventInstance>>();
    parameters->AssetName = std::move(layout);
    parameters->subject = std::move(event);
    return ShowForAnswer(std::move(parameters));
}

void EventDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&EventDialog::TitleText>();
    d.Optional<&EventDialog::RulesText, &EventDialog::PhaseSwitch, &EventDialog::Timer, &EventDialog::Progress,
               &EventDialog::Rewards, &EventDialog::Ranking, &EventDialog::SplashImageContainer,
               &EventDialog::firstPrize, &EventDialog::OnPlayClicked>();
}

void EventDialog::Show() {
    event = GetSubject<EventInstance>();
    const auto& presentation = event.Presentation;
    // Events with goals use the short name, like their button on the home screen.
    SafeSetText(TitleText, game::Events,
                GoalsOf(event).Tiers.empty() ? presentation.FullNameKey : presentation.ShortNameKey);
    ShowSplash(presentation.SplashPrefab);
    if (Ranking) Ranking->Setup(event);
    Render();
    Stats::Count(StatsAction::event_dialog_shown, EventService().GetEventProperties(event));
}

EventDialog::Phase EventDialog::FindPhase() const {
    if (!event.HasStarted()) return Phase::Upcoming;
    if (const EventGoals goals = GoalsOf(event); !goals.Tiers.empty()) {
        if (goals.HasReward()) return Phase::Claimable;
        if (goals.AreAllClaimed()) return Phase::Completed;
    }
    return event.HasEnded() ? Phase::Over : Phase::Running;
}

void EventDialog::Render() {
    constexpr std::array stateNames{"upcoming", "running", "claimable", "completed", "over"};
    // Refreshes the dialog when the event begins or ends while it is open.
    ObserveRun(
        *this, [this] { return Run{event.HasStarted() ? event.UniqueId : 0, event.HasEnded()}; }, [this] { Render(); });
    shownPhase = FindPhase();
    MarkEventEndSeen(event);
    SafeSetState(PhaseSwitch, stateNames[size_t(*shownPhase)]);
    const EventGoals goals = GoalsOf(event);
    const auto& presentation = event.Presentation;
    if (*shownPhase == Phase::Over && !goals.Tiers.size())
        SafeSetText(RulesText, game::Events, "event_endbody",
                    {{"tournamentName", Loc::alize(game::Events, presentation.FullNameKey)}});
    else
        SafeSetText(RulesText, game::Events, presentation.ShortRulesKey,
                    {{"threshold", std::to_string(goals.ShownPoints())}});
    if (Timer && !event.HasEnded())
        Timer->Show({.End = event.HasStarted() ? event.EndsOn : event.StartsOn,
                     .TextKey = event.HasStarted() ? "event_ends_in" : "event_starts_in",
                     .Format = &TimeLeftLabel::TwoParts,
                     .AtEnd = TimeLeftLabel::EndText::Nothing});
    const bool hasPlaces = goals.Tiers.empty() && !event.PrizeTiers.empty();
    SafeSetActive(firstPrize, hasPlaces && *shownPhase != Phase::Over);
    if (hasPlaces) ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, event.PrizeTiers.front().Rewards);
    if (!goals.Tiers.empty()) ShowGoal(goals);
}

/// Shows the progress towards the next goal, and the rewards that the player can claim now. If nothing can be claimed,
/// shows the rewards of the next goal instead.
void EventDialog::ShowGoal(const EventGoals& goals) {
    const int points = goals.ShownPoints();
    if (Progress) Progress->Setup(std::min(EventService().GetScore(event), points), points);
    std::vector<game::Grant> rewards;
    const int lastTier = int(goals.Tiers.size()) - 1,
              firstTier = goals.HasReward() ? goals.ClaimedTiers : std::min(goals.ReachedTiers, lastTier);
    for (int tier = firstTier; tier < std::max(goals.ReachedTiers, firstTier + 1); ++tier)
        std::ranges::copy(goals.Tiers[size_t(tier)].Rewards, std::back_inserter(rewards));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, game::GetFlattenedAndOtherGrants(rewards));
}

void EventDialog::ShowSplash(const std::string& layout) {
    if (layout.empty() || !SplashImageContainer) return;
    platform::Node* splash = platform::Assets::Get().Create(layout, SplashImageContainer.Get());
    if (auto* image = splash ? splash->Get<EventSplashImage>() : nullptr) image->Render(event);
}

void EventDialog::Close() {
    if (shownPhase == Phase::Claimable)
        WrapErrors([](EventInstance event) -> platform::DetachedTask<void> {
            const auto rewards = co_await ClaimEventGoals(event);
            Stats::Count(StatsAction::event_reward_claimed, EventService().GetEventProperties(event));
            co_await FlyUpText::Play(rewards, std::chrono::milliseconds(400));
        }(event));
    AnswerDialog::Close();
}

void EventSplashImage::Describe(platform::Description& d) { d.Optional<&EventSplashImage::TextLabel>(); }
void EventSplashImage::Render(const EventInstance& event) {
    SafeSetText(TextLabel, game::Events, event.Presentation.ShortNameKey);
}

// --- The result of a ranking

Task<bool> EventRewardsDialog::Display(EventResult result, std::string layout) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, EventResult>>();
    parameters->AssetName = std::move(layout);
    parameters->subject = std::move(result);
    return ShowForAnswer(std::move(parameters));
}

void EventRewardsDialog::Describe(platform::Description& d) {
    using Dialog = EventRewardsDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::myPlayerProfile, &Dialog::myRankLabel, &Dialog::myScoreLabel, &Dialog::prizeSwitch,
           &Dialog::Rewards, &Dialog::Ranking>();
    d.Optional<&Dialog::HeaderText, &Dialog::BodyText>();
}

void EventRewardsDialog::Show() {
    const auto& [event, place, rewards, isNew] = GetSubject<EventResult>();
    WrapErrors(ServiceLocator::UI->ToggleBlurBackground(true, true));
    SafeSetText(HeaderText, game::Events, event.Presentation.FullNameKey);
    WrapErrors(myPlayerProfile->InitAsMe());
    ShowPlace(place);
    if (place < 1) WrapErrors(FetchPlace());
    myScoreLabel->SetText(FormatNumber(EventService().GetScore(event)));
    prizeSwitch->SetState(!rewards.empty() ? "won" : isNew ? "nothing" : "known");
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, rewards);
    Ranking->Setup(event);
    if (!rewards.empty()) PlayClip("DailyPuzzleCollect");
}

void EventRewardsDialog::ShowPlace(int place) {
    myRankLabel->SetText(FormatRank(place));
    SafeSetActive(BodyText, place > 0);
    SafeSetText(
        BodyText, game::Events, "event_rewardsbody",
        {{"placeNum", FormatNumber(place)},
         {"tournamentName", Loc::alize(game::Events, GetSubject<EventResult>().Event.Presentation.FullNameKey)}});
}

Task<void> EventRewardsDialog::FetchPlace() {
    const auto board = co_await EventService().GetLeaderboardForEvent(GetSubject<EventResult>().Event);
    if (board && board->Me) ShowPlace(board->Me->Rank + 1);
}

void EventRewardsDialog::Close() {
    if (IsPrepared() && !GetSubject<EventResult>().Rewards.empty()) {
        PlayClip("CashRegister");
        WrapErrors(FlyUpText::Play(GetSubject<EventResult>().Rewards, std::chrono::milliseconds(400)));
    }
    AnswerDialog::Close();
    WrapErrors(ServiceLocator::UI->ToggleBlurBackground(false, true));
}

} // namespace client
