#pragma once

#include "match/board/TurnProgressBar.h"
#include "match/turn/BoardPart.h"

namespace client {

/// A bar for progress outside the match, which grows while the turn is shown. There is at most one: for the daily goal,
/// else for an event, else for the daily turns.
class EventBars : public BoardPart {
public:
    /// Slides the bar in when the turn is about to be shown. Need not be awaited.
    platform::Task<void> SlideIn();
    // --- Each ends when the bar has grown, or at once if nothing has changed.
    platform::Task<void> GrowWithWord(int letters);
    platform::Task<void> GrowWithBonus();
    /// Grows the bar to its value after the turn.
    platform::Task<void> GrowToFinalValue();
    /// Fades the bar out.
    void FadeOut();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    platform::Task<void> GrowTo(int value);

    platform::Ref<platform::OpacityGroup> EventBar;
    platform::Ref<TurnProgressBar> EventProgress;
    std::optional<TurnSummary> turn; // the stored turn, until it is shown
    std::optional<TurnProgress> progress;
    int shownValue = 0;
};

} // namespace client
