#pragma once

#include "match/board/TurnProgressBar.h"
#include "match/turn/BoardPart.h"

namespace client {

/// A bar that shows the player's progress in a feature outside the match, such as the daily goal.
class EventBars : public BoardPart {
public:
    /// If the turn has made progress, slides the bar in before the turn's score is animated. The caller does not have
    /// to wait for this.
    platform::Task<void> SlideIn();
    // --- These complete when the bar has grown, or at once if its value has not changed.
    platform::Task<void> GrowWithWord(int letters);
    platform::Task<void> GrowWithBonus();
    /// Grows the bar to the value that it has after the turn.
    platform::Task<void> GrowToFinalValue();
    void FadeOut();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    platform::Task<void> GrowTo(int value);

    platform::Ref<platform::OpacityGroup> EventBar;
    platform::Ref<TurnProgressBar> EventProgress;
    std::optional<TurnSummary> pendingTurn; // the turn that the player has just taken, until SlideIn() shows it
    std::optional<TurnProgress> progress;
    int shownValue = 0;
};

} // namespace client
