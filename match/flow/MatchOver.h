#pragma once

#include "match/game_over/GameOverBottomOverlay.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/turn/BoardPart.h"

namespace client {

/// Records a finished match, shows the result, and lets the player choose what comes next.
class MatchOver : public BoardPart {
public:
    platform::Signal<MatchExit> exitChosen;

    platform::Task<void> ShowMatchOverState();
    void Hide();
    /// Closes the result. Returns whether it was open.
    bool CloseOverlay();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnGameOverStatsButtonClicked();
    /// Shows the result of a match in a wacky mode: the first time in a dialog, and then above the finished board.
    platform::Task<void> ShowWackyMatchOverState();
    /// Whether the player can leave the finished board only to the home screen. True for themed daily puzzles.
    bool MustGoHome() const;
    /// Whether the player can go on to a match in which it is the player's turn, or whose result the player has not
    /// seen yet.
    bool HasPendingMatch() const;
    /// Whether the player can go on to another match. Unlike HasPendingMatch(), also counts matches that wait for the
    /// opponent.
    bool HasOtherMatch() const;
    /// Shows whether the opponent has requested a rematch.
    void UpdateRematchRequest();
    void Leave(MatchExit exit) { WrapErrors(HandleClose(exit)); }
    platform::Task<void> HandleClose(std::optional<MatchExit> exit);
    /// Shows the questions and offers that are due after the player has seen the result for the first time. If the
    /// opponent is waiting for a rematch, shows only the offer to keep a lost streak.
    platform::Task<void> ShowOffersAfterResult(bool isOpponentWaiting);
    /// Asks the player to rate the app, at most once. Called after a won match.
    static platform::DetachedTask<void> AskForRating();
    platform::Task<bool> AskToStayInTutorial() const;
    /// Returns how many matches of the current match's difficulty a newcomer has started, including the current one.
    /// Returns -1 if the player is no newcomer, if the opponent is a person, or if there are no hand-picked boards of
    /// this difficulty.
    int NewcomerMatchCount() const;

    platform::Ref<GameOverOverlay> overlay;
    platform::Ref<GameOverBottomOverlay> GameOverBottom;
    std::optional<MatchResult> result;
};

} // namespace client
