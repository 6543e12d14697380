#pragma once

#include "match/game_over/GameOverBottomOverlay.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/turn/BoardPart.h"

namespace client {

/// Handles the end of a match: records the match, shows the result, and lets the player choose what comes next. The
/// finished board stays open for as long as the player likes.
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
    /// After a match in a wacky mode: at the first view shows a dialog that closes by itself, then the finished board
    /// with the result above the board.
    platform::Task<void> ShowWackyMatchOverState();
    /// Whether the player can only go home next, as after a themed daily puzzle.
    bool MustGoHome() const;
    /// Whether another match waits for the player. If so, the finished board has a button that opens it.
    bool HasNextMatch() const;
    /// Whether there is any other match, even one that waits for the opponent. If so, the result has a button that
    /// opens it.
    bool HasOtherMatch() const;
    /// Shows whether the opponent has requested a rematch.
    void UpdateRematchRequest();
    void Leave(MatchExit exit) { WrapErrors(HandleClose(exit)); }
    platform::Task<void> HandleClose(std::optional<MatchExit> exit);
    /// Shows the questions and offers that follow the first view of a result. `isOpponentWaiting`: leaves out the
    /// request for a rating and the prize wheel, so that an opponent does not have to wait.
    platform::Task<void> ShowOffersAfterResult(bool isOpponentWaiting);
    /// Asks once for a rating of the app, after a won match.
    static platform::DetachedTask<void> AskForRating();
    /// Only in an experiment: when a newcomer leaves one of the first matches, asks whether to skip the tutorial.
    /// Returns whether the player stays.
    platform::Task<bool> AskToStayInTutorial() const;
    /// Returns how many matches the newcomer has started, including this one; -1 after the first matches and against
    /// human opponents.
    int NewcomerMatchCount() const;

    platform::Ref<GameOverOverlay> overlay;
    platform::Ref<GameOverBottomOverlay> GameOverBottom;
    std::optional<MatchResult> result;
};

} // namespace client
