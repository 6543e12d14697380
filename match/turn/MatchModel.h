#pragma once

#include "levels/LetterBag.h"
#include "match/turn/LocalTurnState.h"
#include "platform/scene/Component.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// The phase of the match on the board.
enum class MatchPhase {
    Idle,              // the match is loaded but does not run yet, or the player has left it
    ShowingUnseenTurn, // the opponent's latest turn is shown, because the player has not seen it yet
    StartingTurn,      // the start button is shown, and new letters are dealt
    Playing,           // the player moves letters, and the timer runs
    Scoring,           // the turn is over, and its score is shown
    OpponentTurn,
    Over,
};

class MatchModel : public platform::Component {
public:
    /// Opens a match and restores the player's unfinished turn.
    void Open(Match newMatch, game::QuibbletGameState newState);
    /// Replaces the match and its state. Keeps the player's saved turn.
    void SetMatch(Match newMatch, game::QuibbletGameState newState);

    const client::Match& Match() const { return match; }
    const game::QuibbletGameState& State() const { return state; }
    LocalTurnState& Turn() { return turn; }
    const LocalTurnState& Turn() const { return turn; }

    MatchPhase Phase() const { return phase; }
    void SetPhase(MatchPhase newPhase);
    /// Sent when the phase changes, when an opponent joins, and when the letters of the player's turn change.
    platform::Signal<> changed;

    std::int64_t MyPlayerId() const { return myPlayerId; }
    std::int64_t OpponentId() const;
    std::string OpponentName() const;
    /// Whether it is the player's turn. In a practice match, this is true until the match ends, because the bot replies
    /// at once.
    bool IsMyTurn() const { return !match.IsComplete() && match.ActivePlayer == myPlayerId; }
    /// Whether the next turn is the opponent's. Unlike IsMyTurn(), this also works for practice matches.
    bool IsReplyDue() const;
    /// Whether the waiting or result panel covers the tray and its buttons.
    bool IsTrayCovered() const;
    /// Returns the opponent's last turn if the player has not seen it yet; else null.
    const game::QuibbletTurn* UnseenTurn() const;

    int GetTurnTimerSeconds() const;
    /// Returns the price of a direct reveal. It rises by 5 with each direct reveal in this turn.
    float GetDirectRevealCost(float baseCost) const;
    static bool IsStealingAllowed();
    /// Returns how many matches a new player has started at this difficulty. The current match counts from its first
    /// turn on. Returns -1 if this is not one of the player's first matches.
    int FTUEMatchCount() const;
    bool IsInFTUEMatches() const { return FTUEMatchCount() >= 0; }
    /// Whether the board shows the back button. It is hidden in survivor rounds and in the tutorial match until they
    /// are over. Some experiments also hide it in a newcomer's first matches.
    bool BackButtonAllowed() const;

    /// Discards the saved turn and begins a new one with the letters of the tray.
    void BeginFreshTurn(bool hasSeenIntro);
    /// Saves where the player's letters are.
    void SaveLetters(std::vector<LocallyPlacedLetter> letters);
    void SaveLocalTurnState();
    /// Stops saving the turn. Call this after submitting a turn: the saved turn must not change until the service
    /// rejects the turn or the next turn begins.
    void SuspendLocalSave() { suspendLocalSave = true; }
    void ResumeLocalSave() { suspendLocalSave = false; }
    /// Returns the letters in the player's tray and in the bag. Each deal and each swap changes them, so two states
    /// with the same letters are the same version of the board.
    std::string TrayAndBagLetters(const game::QuibbletGameState& boardState) const;

private:
    /// Whether the result has been recorded, or the match was deleted. No turn is saved for such a match.
    bool IsRecordedOrDeleted() const;
    bool ValidateLocalTurnState(const LocalTurnState& saved) const;
    /// Restores the board that was saved in the middle of the turn, if it is valid and still fits the match.
    void RestoreSavedBoard(const LocalTurnState& saved);

    client::Match match;
    game::QuibbletGameState state;
    LocalTurnState turn;
    MatchPhase phase = MatchPhase::Idle;
    std::int64_t myPlayerId = 0;
    bool suspendLocalSave = false;
};

} // namespace client
