#pragma once

#include "levels/LetterBag.h"
#include "match/turn/LocalTurnState.h"
#include "platform/scene/Component.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// How far a match on the board is. The loop alone moves it on.
enum class MatchPhase {
    Opened,    // laid out, or left: nothing runs
    Shown,     // what has happened since the player was here
    MyTurn,    // he is about to begin: the start button, new letters
    Playing,   // he moves his letters, and his time runs
    Judged,    // he is done, and sees what it brought
    Answering, // the opponent's turn
    Over,
};

/// What is played on the board: the match, its state, the player's turn as it is saved, and how far it is. All parts
/// read it; it shows nothing and calls none of them.
class PlayedMatch : public platform::Component {
public:
    /// Another match, with the turn as the player left it.
    void Open(Match next, game::QuibbletGameState nextState);
    /// Takes over how the played match was stored.
    void SetMatch(Match next, game::QuibbletGameState nextState);

    const client::Match& Match() const { return match; }
    const game::QuibbletGameState& State() const { return state; }
    LocalTurnState& Turn() { return turn; }
    const LocalTurnState& Turn() const { return turn; }

    MatchPhase Phase() const { return phase; }
    void GoTo(MatchPhase next);
    /// Tells everybody who follows the match that its phase has changed, or the player's turn.
    platform::Signal<> changed;

    std::int64_t MyPlayerId() const { return myPlayerId; }
    std::int64_t OpponentId() const;
    std::string OpponentName() const;
    /// In a match on the device the computer's turns take no time of their own: it is always the player's.
    bool IsMyTurn() const { return !match.IsComplete() && match.ActivePlayer == myPlayerId; }
    /// The player has had his turn, and the opponent has not answered yet.
    bool IsAnswerDue() const;
    /// In place of the tray and the buttons below it stands for whom he waits, or how it ended.
    bool IsTrayCovered() const;
    /// What the opponent did last, until the player has been shown it; else null.
    const game::QuibbletTurn* UnseenTurn() const;

    int GetTurnTimerSeconds() const;
    /// What it costs to have a letter shown: more for each one of this turn.
    float GetDirectRevealCost(float baseCost) const;
    static bool IsStealingAllowed();
    /// Which of the boards that were chosen for newcomers this is; -1 for any other.
    int FTUEMatchCount() const;
    bool IsInFTUEMatches() const { return FTUEMatchCount() >= 0; }
    /// The first lessons are not left half-way, nor is a survivor's round.
    bool BackButtonAllowed() const;

    /// Throws the saved turn away and begins a new one with the letters of the tray.
    void BeginFreshTurn(bool hasSeenIntro);
    /// The player has moved his letters.
    void KeepLetters(std::vector<LocallyPlacedLetter> letters);
    void SaveLocalTurnState();
    /// The turn was submitted: what is on disk must not change until it was refused or the next one begins.
    void SuspendLocalSave() { suspendLocalSave = true; }
    void ResumeLocalSave() { suspendLocalSave = false; }
    /// The player's tray and the bag: each deal and each swap changes them.
    std::string LettersOnHand(const game::QuibbletGameState& board) const;

private:
    /// The player has seen how it ended, or it made room for another.
    bool IsMatchGone() const;
    bool ValidateLocalTurnState(const LocalTurnState& saved) const;
    /// The board as he left it in the middle of his turn.
    void TakeUpBoard(const LocalTurnState& saved);

    client::Match match;
    game::QuibbletGameState state;
    LocalTurnState turn;
    MatchPhase phase = MatchPhase::Opened;
    std::int64_t myPlayerId = 0;
    bool suspendLocalSave = false;
};

} // namespace client
