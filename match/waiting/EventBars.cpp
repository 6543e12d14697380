#include "match/waiting/EventBars.h"

namespace client {

void EventBars::Describe(platform::Description& d) { d.Bind<&EventBars::EventBar, &EventBars::EventProgress>(); }

void EventBars::OnCreated() {
    MatchNews::TurnTaken.Add(*this, [this](const TurnNews& turn) {
        if (turn.Match.UniqueId == Played().Match().UniqueId) WrapErrors(Show(turn));
    });
    Played().changed.Add(*this, [this] {
        if (Played().Phase() != MatchPhase::Judged) EventBar->SetActive(false);
    });
}

platform::Task<void> EventBars::Show(TurnNews turn) {
    co_await platform::NextFrame(); // by then all features have counted it
    const auto moved = TurnProgressBars::Of(turn);
    if (moved.empty() || Played().Phase() != MatchPhase::Judged) co_return;
    EventBar->SetActive(true);
    co_await EventProgress->Play(moved.front());
}

} // namespace client
