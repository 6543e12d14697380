#include "match/board/EventBars.h"

#include "match/board/TurnPace.h"
#include "platform/motion/Move.h"

namespace client {

using platform::Task;

void EventBars::Describe(platform::Description& d) { d.Bind<&EventBars::EventBar, &EventBars::EventProgress>(); }

void EventBars::OnCreated() {
    MatchHooks::TurnTaken.Add(*this, [this](const TurnSummary& turnSummary) {
        if (turnSummary.Match.UniqueId == Model().Match().UniqueId) pendingTurn = turnSummary;
    });
    Model().changed.Add(*this, [this] {
        if (Model().Phase() == MatchPhase::Scoring) return;
        StopTweens(*EventBar);
        EventBar->node->SetActive(false);
        progress.reset();
    });
}

Task<void> EventBars::SlideIn() {
    const auto summary = std::exchange(pendingTurn, std::nullopt);
    if (!summary) co_return;
    // The features count the turn during this frame, so their progress is complete in the next one.
    co_await platform::NextFrame();
    for (const auto kind : {TurnProgressBars::DailyGoal, TurnProgressBars::SoloEvent, TurnProgressBars::DailyTurns})
        if (!progress) progress = TurnProgressBars::Of(kind, *summary);
    if (!progress || Model().Phase() != MatchPhase::Scoring) co_return;
    shownValue = progress->Before;
    const auto& pace = Part<TurnPace>();
    co_await pace.Pause(150);
    EventBar->node->SetActive(true);
    EventBar->opacity = 1;
    co_await EventProgress->SlideIn(*progress, pace.Duration(.3));
}

Task<void> EventBars::GrowTo(int value) {
    if (!progress || value <= shownValue) co_return;
    shownValue = value;
    co_await EventProgress->GrowTo(value, Part<TurnPace>().Duration(1.2));
}

Task<void> EventBars::GrowWithWord(int letters) {
    const bool isCounted = progress && progress->WordLengths.contains(letters) && shownValue < progress->Goal;
    return GrowTo(isCounted ? std::min(shownValue + 1, progress->Now) : 0);
}

Task<void> EventBars::GrowWithBonus() { return GrowTo(progress && progress->IsByBonusCells ? progress->Now : 0); }

Task<void> EventBars::GrowToFinalValue() { return GrowTo(progress ? progress->Now : 0); }

void EventBars::FadeOut() {
    if (!progress) return;
    FadeTo(*EventBar, 0, {platform::Seconds(.3)}).OnComplete([bar = EventBar] { bar->node->SetActive(false); });
}

} // namespace client
