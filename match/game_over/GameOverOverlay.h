#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// How the match ended. It lies over the tray, so that the finished board can be looked at.
class GameOverOverlay : public BoardPart {
public:
    /// The player has seen it, and wants another match or not.
    platform::Signal<bool> done;

    void Display();
    void Hide() { GameOverPanel->SetActive(false); }
    void OnPlayAgainClicked() { done(true); }

    static void Describe(platform::Description& d);

private:
    /// One burst behind the trophy.
    void ShineOnWinner();

    platform::Ref<platform::Node> GameOverPanel, WinnerTrophy;
    platform::Ref<platform::OpacityGroup> WinnerLight;
    platform::Ref<platform::Text> GameOverTitle, GameOverBody, GameOverBest;
};

} // namespace client
