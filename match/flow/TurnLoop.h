#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// From "the match is on screen" to "the player may act".
class TurnLoop : public BoardPart {
public:
    platform::Task<void> Start(std::vector<std::string> initialTrayContents);
    /// A lesson begins the turn itself, and keeps the computer from answering.
    void SuppressGameLoop(bool suppressed) { gameLoopSuppressed = suppressed; }
    bool IsSuppressed() const { return gameLoopSuppressed; }
    /// These letters replace those of the tray; what it held goes back into the bag.
    platform::Task<void> DealLetters(std::vector<std::string> letters);
    /// More time is offered once, then the turn ends as it is.
    platform::Task<void> HandleTimerExpired();
    void ShowMatchOverState();
    void OnPlayAgainClicked();

    static void Describe(platform::Description& d);

private:
    /// The player's letters appear, and his time runs.
    platform::Task<void> BeginPlayersTurn(std::vector<std::string> initialTrayContents);
    platform::Task<void> PopulateMyTrayIfNecessary();
    /// The letters of a board for newcomers are there from the start, and are brought in like drawn ones.
    bool IsCuratedFirstTurn() const;
    /// An experiment: a newcomer's time runs from the first letter that he touches.
    bool IsTimerDelayed() const;

    bool gameLoopSuppressed = false;
    platform::Ref<platform::Node> GameOverPanel;
    platform::Ref<platform::Text> GameOverTitle, GameOverBody;
};

} // namespace client
