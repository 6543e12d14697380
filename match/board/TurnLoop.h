#pragma once

#include "match/board/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// From "the match is on screen" to "the player may act".
class TurnLoop : public BoardPart {
public:
    platform::Task<void> Start(std::vector<std::string> initialTrayContents);
    /// More time is offered once, then the turn ends as it is.
    platform::Task<void> HandleTimerExpired();
    void ShowMatchOverState();
    void OnPlayAgainClicked();

    static void Describe(platform::Description& d);

private:
    /// Draws what is missing, or deals the letters given.
    platform::Task<void> PopulateMyTrayIfNecessary(std::vector<std::string> seededContents);
    /// The letters of a board for newcomers are there from the start, and are brought in like drawn ones.
    bool IsCuratedFirstTurn() const;

    platform::Ref<platform::Node> GameOverPanel;
    platform::Ref<platform::Text> GameOverTitle, GameOverBody;
};

} // namespace client
