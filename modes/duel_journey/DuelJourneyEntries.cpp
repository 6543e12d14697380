#include "modes/duel_journey/DuelJourneyEntries.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {
Run CurrentRun() { return ServiceLocator::DuelJourney ? DuelJourneys().CurrentRun() : Run(); }
bool HasEvent() { return GameState::Player && ServiceLocator::DuelJourney && DuelJourneys().GetEventInstance(); }
} // namespace

void DuelJourneyEntry::Describe(platform::Description& d) {
    d.Bind<&DuelJourneyEntry::boss, &DuelJourneyEntry::progressAmountText, &DuelJourneyEntry::progressSlider,
           &DuelJourneyEntry::progressSliderFull>();
}

void DuelJourneyEntry::ShowProgress() {
    const int levels = int(DuelJourneys().GetLevels().size());
    const float share = levels ? std::min(1.f, float(DuelJourneys().GetState().progress()) / float(levels)) : 0;
    SafeSetText(progressAmountText, fmt::format("{}%", std::nearbyint(share * 100)));
    progressSlider->SetActive(share > 0);
    progressSlider->SetSize(
        {std::max(progressSlider->Size().y, progressSliderFull->Size().x * share), progressSlider->Size().y});
    boss->Setup(DuelJourneys().GetBossCharacter(), DuelJourneys().GetState().hard_mode());
}

// --- The card

void DuelJourneyEventView::Describe(platform::Description& d) {
    DuelJourneyEntry::Describe(d);
    using View = DuelJourneyEventView;
    d.Bind<&View::stateSwitch, &View::hardModeStateSwitch, &View::timeLeftHeader, &View::bodyText, &View::newIndicator,
           &View::OnPlayClicked, &View::OnClaimClicked, &View::OnStatsButtonClicked, &View::OnHelpClicked>();
}

void DuelJourneyEventView::OnEnabled() {
    if (!HasEvent()) return;
    Setup();
    WrapErrors(ShowNews());
}

void DuelJourneyEventView::Setup() {
    const auto* event = DuelJourneys().GetEventInstance();
    if (!event) return;
    ObserveRun(*this, &CurrentRun, [this] { Setup(); });
    const auto now = GameTime::Now();
    const bool isComplete = DuelJourneys().IsCurDuelJourneyComplete();
    const struct {
        const char *state, *bodyKey;
    } presentation = now < event->startsOn ? decltype(presentation){"startingsoon", "duel_journey_inprogress"}
                     : DuelJourneys().CanClaimRewards() ? decltype(presentation){"claimable", "duel_journey_completed"}
                     : isComplete                       ? decltype(presentation){"ended", "duel_journey_completed"}
                     : event->IsRunning(now) ? decltype(presentation){"inprogress", "duel_journey_inprogress"}
                                             : decltype(presentation){"ended", "duel_journey_ended"};
    stateSwitch->SetState(presentation.state);
    hardModeStateSwitch->SetState(DuelJourneys().GetState().hard_mode() ? "hardmode" : "normal");
    SafeSetText(bodyText, game::General, presentation.bodyKey,
                {{"name", BossName(DuelJourneys().GetBossCharacter().name())}});
    newIndicator->SetActive(!DuelJourneys().SeenCurrentEvent());
    ShowProgress();

    const bool isPlayable = DuelJourneys().HasPlayableDuelJourney();
    // The next journey is announced only after the player has claimed the reward.
    const bool isAwaitingClaim = event->endsOn <= now && DuelJourneys().CanClaimRewards();
    const auto next = isAwaitingClaim ? std::nullopt : DuelJourneys().GetNextDuelJourney();
    timeLeftHeader->node->SetActive(isPlayable || next);
    if (isPlayable || next)
        timeLeftHeader->Show({.End = isPlayable ? event->endsOn : next->start,
                              .TextKey = isPlayable ? "duel_journey_time_left" : "duel_journey_next",
                              .Format = &TimeLeftLabel::TwoParts});
}

/// Shows unseen dialogs about the journey once the page is idle and no other dialog covers it.
Task<void> DuelJourneyEventView::ShowNews() {
    const ReentrancyGuard guard(isShowingNews);
    if (!guard) co_return;
    const auto isFree = [] {
        const auto* scene = ServiceLocator::UI->ActiveScene();
        return scene && scene->InputEnabled() && !ServiceLocator::UI->IsDialogOpen();
    };
    do {
        co_await platform::EndOfFrame();
        while (!isFree()) co_await platform::NextFrame();
        if (!node->IsActiveInTree()) co_return;
    } while (co_await ShowJourneyNews());
    if (HasEvent()) Setup();
}

DetachedTask<void> DuelJourneyEventView::ClaimRewards() {
    auto rewards = co_await DuelJourneys().ClaimRewards();
    if (!rewards) co_return;
    co_await ChestOpenedDialog::Display(*std::move(rewards));
    if (!node) co_return;
    Setup();
    WrapErrors(ShowNews());
}

void DuelJourneyEventView::OnPlayClicked() { WrapErrors(DuelJourneyView::Open("events")); }
void DuelJourneyEventView::OnStatsButtonClicked() {
    WrapErrors(DuelJourneyBossStatsDialog::Display(ServiceLocator::Social->Me()));
}
void DuelJourneyEventView::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/DuelJourney/DuelJourneyTutorialDialog"));
}

// --- The row

void DuelJourneyLobbyItem::Describe(platform::Description& d) {
    DuelJourneyEntry::Describe(d);
    d.Bind<&DuelJourneyLobbyItem::timerText, &DuelJourneyLobbyItem::titleText, &DuelJourneyLobbyItem::OnPlayClicked>();
}

void DuelJourneyLobbyItem::OnEnabled() {
    if (!HasEvent()) return;
    // Refreshes the row when the journey ends, since the next one may start immediately.
    ObserveRun(*this, &CurrentRun, [this] { OnEnabled(); });
    ShowProgress();
    SafeSetText(titleText, game::General, "duel_journey_lobby_item",
                {{"name", BossName(DuelJourneys().GetBossCharacter().name())}});
    timerText->Show({.End = DuelJourneys().GetEventInstance()->endsOn,
                     .Format = &TimeLeftLabel::TwoParts,
                     .AtEnd = TimeLeftLabel::EndText::LastText});
}

void DuelJourneyLobbyItem::OnPlayClicked() {
    Stats::Count(StatsAction::tap_shortcut,
                 {{StatsProp::type, std::string("duel_journey")}, {StatsProp::trigger, std::string("lobby")}});
    WrapErrors(DuelJourneyView::Open("3_things_to_do"));
}

} // namespace client
