#include "modes/events/EventHUDScore.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/turn/MatchModel.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;

namespace {

bool ScoresInEvent(const EventInstance& event, const Match& match) {
    if (event.PrizeTiers.empty() || !event.HasStarted() || event.HasEnded()) return false;
    return match.IsStakesMatch() ? event.IsJoinedBy("EventStarsWon")
                                 : match.IsClassicMatch() && event.Type == EventType::League;
}

} // namespace

void EventHUDScore::Describe(platform::Description& d) {
    d.Bind<&EventHUDScore::DisplayContainer, &EventHUDScore::AmountLabel, &EventHUDScore::ScoreIcon,
           &EventHUDScore::OnClicked>();
    d.Optional<&EventHUDScore::NameLabel>();
}

void EventHUDScore::OnFirstFrame() {
    if (auto* model = node->GetUpwards<MatchModel>())
        model->changed.Add(*this, [this, model] {
            if (model->Phase() == MatchPhase::Idle || model->Phase() == MatchPhase::ShowingUnseenTurn)
                FindRelevantEvent();
        });
    FindRelevantEvent();
}

void EventHUDScore::FindRelevantEvent() {
    event.reset();
    const auto* model = node->GetUpwards<MatchModel>();
    if (model && ServiceLocator::Events)
        for (const EventInstance* openEvent : ServiceLocator::Events->FindEligibleEvents()) {
            if (!ScoresInEvent(*openEvent, model->Match())) continue;
            const bool takesPart = ServiceLocator::Social->Events->HasRegistered(openEvent->UniqueId);
            if (takesPart || !event) event = *openEvent;
            if (takesPart) break;
        }
    DisplayContainer->SetActive(event.has_value());
    if (!event) return;
    SafeSetSprite(ScoreIcon, event->Presentation.ScoreIconPrefab);
    SafeSetText(NameLabel, game::Events, event->Presentation.ShortNameKey);
    shownScore = 0;
    AddShownPoints(ServiceLocator::Social->Events->GetScore(*event));
}

/// Animates the shown number towards the new score, by a twentieth of the difference in each step.
void EventHUDScore::OnFrame() {
    const Seconds now = platform::MainLoop::Get().RealTime();
    if (!event || now < nextUpdate) return;
    nextUpdate = now + Seconds(.05);
    if (event->HasEnded()) return AmountLabel->SetText(Loc::alize("event_over_short"));
    const int difference = ServiceLocator::Social->Events->GetScore(*event) - shownScore;
    if (difference == 0) return;
    AddShownPoints(difference < 0 ? difference : (difference + 19) / 20);
    platform::StopTweens(*DisplayContainer);
    DisplayContainer->SetScale({1.2f, 1.2f, 1});
    platform::ScaleTo(*DisplayContainer, 1, {Seconds(.25)});
}

void EventHUDScore::AddShownPoints(int points) {
    shownScore += points;
    AmountLabel->SetText(FormatNumber(shownScore));
}

void EventHUDScore::OnClicked() {
    if (!event) return;
    const bool takesPart = ServiceLocator::Social->Events->HasRegistered(event->UniqueId);
    WrapErrors(EventDialog::Display(*event,
                                    takesPart ? "UI/Events/EventDetailsDialog" : "UI/Events/EventNotRegisteredDialog"));
}

} // namespace client
