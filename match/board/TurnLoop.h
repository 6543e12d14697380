#pragma once

#include "match/board/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// From "the match is on screen" to "the player may act".
class TurnLoop : public BoardPart {
public:
    platform::Task<void> Start();
    /// More time is offered once, then the turn ends as it is.
    platform::Task<void> HandleTimerExpired();
    void ShowMatchOverState();
    void OnPlayAgainClicked();

    static void Describe(platform::Description& d);

private:
    platform::Task<void> PopulateMyTrayIfNecessary();

    platform::Ref<platform::Node> GameOverPanel;
    platform::Ref<platform::Text> GameOverTitle, GameOverBody;
};

} // namespace client
