#pragma once

#include "match/turn/BoardPart.h"
#include "match/waiting/TurnProgressBar.h"

namespace client {

/// While the player's turn is told, a bar above the board shows what it has moved on beside the match: the first thing
/// that a feature tells. Nothing waits for it.
class EventBars : public BoardPart {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    platform::Task<void> Show(TurnNews turn);

    platform::Ref<platform::Node> EventBar;
    platform::Ref<TurnProgressBar> EventProgress;
};

} // namespace client
