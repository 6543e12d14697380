#include "modes/solo/journey/SoloJourneyEntries.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/solo/journey/SoloJourneyDialogs.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/journey/SoloJourneyView.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ref;

void SoloJourneyEventView::Describe(platform::Description& d) {
    d.Bind<&SoloJourneyEventView::mainStateSwitch, &SoloJourneyEventView::timeRemainingText,
           &SoloJourneyEventView::nameText, &SoloJourneyEventView::progressAmountText,
           &SoloJourneyEventView::iconContainer, &SoloJourneyEventView::progressSlider,
           &SoloJourneyEventView::progressSliderFull, &SoloJourneyEventView::newBadge>();
    d.Bind<&SoloJourneyEventView::OnPlayClicked, &SoloJourneyEventView::OnClaimClicked,
           &SoloJourneyEventView::OnHelpClicked>();
}

void SoloJourneyEventView::Setup() {
    if (!GameState::Player || !ServiceLocator::SoloJourney) return;
    ObserveRun(*this, [] { return ServiceLocator::SoloJourney->CurrentRun(); }, [this] { Setup(); });
    auto& journey = *ServiceLocator::SoloJourney;
    const auto* event = journey.GetEventInstance();
    const bool isShown = event && journey.IsUnlocked();
    node->SetActive(isShown);
    if (!isShown) return;

    const bool hasEnded = GameTime::Now() >= event->endsOn, isComplete = journey.IsComplete();
    mainStateSwitch->SetState(isComplete              ? "complete"
                              : journey.IsClaimable() ? "claimable"
                              : hasEnded              ? "ended"
                                                      : "active");
    SafeSetActive(newBadge, !hasEnded && !journey.HasSeenEvent());
    const auto nextStart = journey.GetNextEventStartTime();
    const auto countdownEnd = hasEnded || isComplete ? nextStart : std::optional(event->endsOn);
    SafeSetActive(timeRemainingText, countdownEnd.has_value());
    if (countdownEnd)
        timeRemainingText->Show({.End = *countdownEnd,
                                 .TextKey = hasEnded || isComplete ? "solo_journey_next" : "duel_journey_time_left",
                                 .Format = &TimeLeftLabel::TwoParts});

    if (const auto* map = journey.GetMap()) {
        SafeSetText(nameText, Loc::alize(map->name()));
        game::AssetRef icon;
        icon.set_path(map->icon_path());
        SafeAddChildSprite(iconContainer, icon);
    }
    const int levels = int(journey.GetLevels().size());
    const float share = levels == 0 ? 0 : std::min(1.f, float(journey.GetState().progress()) / float(levels));
    SafeSetText(progressAmountText, fmt::format("{}%", std::lrint(share * 100)));
    progressSlider->SetSize({progressSliderFull->Size().x * share, progressSlider->Size().y});
}

void SoloJourneyEventView::OnPlayClicked() { WrapErrors(SoloJourneyView::Open("events")); }
void SoloJourneyEventView::OnHelpClicked() { WrapErrors(SoloJourneyTutorialDialog::Display()); }
void SoloJourneyEventView::OnClaimClicked() {
    WrapErrors([](Ref<SoloJourneyEventView> self) -> platform::Task<void> {
        co_await ClaimSoloJourney();
        if (self) self->Setup();
    }(*this));
}

void SoloJourneyCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&SoloJourneyCarouselItem::prizeText, &SoloJourneyCarouselItem::progressItemTemplate,
           &SoloJourneyCarouselItem::OnClicked>();
}

void SoloJourneyCarouselItem::OnCreated() {
    if (GameState::Player)
        GameState::Player->events.On<game::SoloJourneyStateUpdateModelEvent>(*this, [this](const auto&) { Setup(); });
}

void SoloJourneyCarouselItem::Setup() {
    if (!ServiceLocator::SoloJourney) return;
    auto& journey = *ServiceLocator::SoloJourney;
    const int levels = int(journey.GetLevels().size()), progress = journey.GetState().progress();
    SafeSetText(prizeText, Loc::alize(journey.IsClaimable() ? "solo_journey_waiting" : "solo_journey_card"));
    while (int(marks.size()) < levels)
        marks.emplace_back(Copy(*progressItemTemplate->node, progressItemTemplate->node->Parent()).Get<StateSwitch>());
    for (int i = 0; i < int(marks.size()); ++i) {
        SafeSetActive(marks[i], i < levels);
        marks[i]->SetState(i < progress ? "complete" : "uncomplete");
        for (auto* label : marks[i]->node->GetAllBelow<platform::Text>()) label->SetText(std::to_string(i + 1));
    }
}

void SoloJourneyCarouselItem::OnClicked() { WrapErrors(SoloJourneyView::Open("carousel")); }

} // namespace client
