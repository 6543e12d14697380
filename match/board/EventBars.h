#pragma once

#include "match/board/TurnProgressBar.h"
#include "match/turn/BoardPart.h"

namespace client {

/// What the player's turn moves on beside the match: a bar that grows while that is told. There is one at most, of
/// today's goal, else of an event, else of today's turns.
class EventBars : public BoardPart {
public:
    /// Slides in with the turn that is about to be told. Nothing has to wait for it.
    platform::Task<void> Begin();
    // --- Each ends when the bar has grown, and at once when there is nothing to grow.
    platform::Task<void> GrowWithWord(int letters);
    platform::Task<void> GrowWithBonus();
    /// To where it stands after the turn.
    platform::Task<void> GrowToEnd();
    /// The turn was told.
    void End();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    platform::Task<void> GrowTo(int value);

    platform::Ref<platform::OpacityGroup> EventBar;
    platform::Ref<TurnProgressBar> EventProgress;
    std::optional<TurnNews> turn; // that was stored and not told yet
    std::optional<TurnProgress> progress;
    int reached = 0;
};

} // namespace client
