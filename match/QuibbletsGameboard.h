#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// The entry point of the board for other code; see docs/board.md.
class QuibbletsGameboard : public BoardPart {
public:
    /// Opens a match on the board and restores the player's unfinished turn. The match only runs after a call of
    /// StartGameLoop.
    void RenderGameboard(Match match, game::QuibbletGameState state);
    /// Runs the match that RenderGameboard has opened. A tutorial can set the letters that are dealt first.
    void StartGameLoop(std::vector<std::string> initialTrayContents = {});
    /// Saves the turn and stops the match on the board. Call this when the player leaves.
    void ExitMatchView();
    /// Returns the signal that is sent when the player leaves the match or its result. Its argument is the player's
    /// destination.
    platform::Signal<MatchExit>& ExitChosen() const;
    /// Returns the id of the match that the player can continue with after this one; empty if there is none.
    std::string NextMatchId() const;
    using BoardPart::Model;

    /// Asks for confirmation if a duel is running, since a player who leaves it loses. Returns whether the player may
    /// leave the board.
    platform::Task<bool> ConfirmLeavingDuel();
    void OnBackClicked();
    /// Handles the back key. Closes an open prompt or result. If there is none, leaves the match like the back button,
    /// but also asks for confirmation while the player's clock is running. Does not leave the match while the back
    /// button is hidden.
    void OnEscapePressed();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    bool IsPlayingTurnOf(const Match& match) const;
    void ReloadIfOutdated(const Match& match);
    platform::Task<void> ReloadMatch(Match match);
    /// Asks for confirmation, then returns to the home screen. Called for the back key, which is easily pressed by
    /// accident.
    platform::Task<void> PromptEscape();
    void GoBackToLobby();
    bool CanLeaveWithoutConfirmation() const;
    platform::Task<void> PromptLeaving();
    /// Asks whether to leave; if the player agrees, a running duel is conceded.
    platform::Task<bool> ConfirmLeaving();
    void CancelPartTasks();
    void OnPaused(bool paused) override;
    void OnQuitting() override { Model().SaveLocalTurnState(); }

    bool isConfirming = false;
};

/// Returns the visible board; null if there is none.
std::shared_ptr<QuibbletsGameboard> ShownBoard();

} // namespace client
