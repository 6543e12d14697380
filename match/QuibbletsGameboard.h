#pragma once

#include "levels/LetterBag.h"
#include "match/turn/BoardPart.h"
#include "match/turn/LocalTurnState.h"
#include "platform/motion/Tween.h"

namespace client {

/// The board on which a match is played: what others call, and what its parts share. Each duty has a part of its own on
/// the same node:
///
///     BoardLayout           the cells
///     TurnLetters           the player's letters; QuibbletLetterTray, the places below the board
///     MatchTimer            the turn's time
///     QuibbletsScoreDisplay names and scores
///     TurnLoop              from "match shown" to "the player may act"
///     TurnIntro             who plays, what the opponent did, the button that starts the time
///     TurnEnd               submitting, scoring, storing
///     MiniMatchTurn         the same for a newcomer's first match
///     PracticeOpponent      the computer's answer
///     TurnShow              what a finished turn looks like
///     MatchStore            keeps the match
///     TurnRecords           what the player's record and analytics hear of it
///     TileGuide             shows newcomers where letters belong; TutorialHooks, what lessons may do
class QuibbletsGameboard : public BoardPart {
public:
    // --- For whoever shows a match
    /// Binds the board to a match, with the turn as the player left it. Then call StartGameLoop.
    void RenderGameboard(Match match, game::QuibbletGameState state);
    /// A turn begins. Whatever still runs of an earlier one ends. A lesson may say which letters the
    /// tray gets.
    void StartGameLoop(std::vector<std::string> initialTrayContents = {});
    /// The player leaves: the turn is saved, everything stops.
    void ExitMatchView();
    /// The match is over and was looked at. Says whether the player wants another one.
    std::function<void(bool playAgain)> OnMatchDone;

    void OnSubmitClicked();
    void OnBackClicked();
    /// Closes what is open, then leaves.
    void OnEscapePressed();

    // --- What is played
    const Match& PlayedMatch() const { return match; }
    const game::QuibbletGameState& State() const { return state; }
    LocalTurnState& Turn() { return turn; }
    std::int64_t MyPlayerId() const { return myPlayerId; }
    std::int64_t OpponentId() const;
    /// In a match on the device the computer's turns take no time of their own: it is always the player's.
    bool IsMyTurn() const { return !match.IsComplete() && match.ActivePlayer == myPlayerId; }
    /// What the opponent did last, until the player has been shown it; else null.
    const game::QuibbletTurn* UnseenTurn() const;
    /// Cells and scores as they are in the match.
    void ShowState();
    int GetTurnTimerSeconds() const;
    /// What it costs to have a letter shown: more for each one of this turn.
    float GetDirectRevealCost(float baseCost) const;
    static bool IsStealingAllowed();
    /// Which of the boards that were chosen for newcomers this is; -1 for any other.
    int FTUEMatchCount() const;
    /// The first lessons are not left half-way.
    bool BackButtonAllowed() const;
    bool IsInFTUEMatches() const { return FTUEMatchCount() >= 0; }

    // --- For the parts
    void SetMatch(Match next, game::QuibbletGameState nextState);
    /// Throws the saved turn away and begins a new one with the letters of the tray.
    void BeginFreshTurn(bool hasSeenIntro);
    void SaveLocalTurnState();
    /// The turn was submitted: what is on disk must not change until the next one begins.
    void SuspendLocalSave() { suspendLocalSave = true; }
    /// Tells the log when the letters shown are not those that were saved. Changes nothing.
    void LogLetterMismatchBug();
    void OnLetterMoved();
    void OnTimerExpired();
    bool InputEnabled() const { return !ClickCatch->IsActive(); }
    void SetInputEnabled(bool enabled) { ClickCatch->SetActive(!enabled); }
    void SetSubmitButton(bool enabled, bool prompts);

    static void Describe(platform::Description& d);

private:
    /// All that the parts are doing.
    void EndFlows();
    void InitializeLocalTurnState();
    /// The player has seen how it ended, or it made room for another.
    bool IsMatchGone() const;
    bool ValidateLocalTurnState(const LocalTurnState& saved) const;
    void OnPaused(bool paused) override;
    void OnQuitting() override { SaveLocalTurnState(); }

    platform::Ref<platform::Node> ClickCatch, SubmitButton;
    platform::Tween submitPrompt;
    Match match;
    game::QuibbletGameState state;
    LocalTurnState turn;
    std::int64_t myPlayerId = 0;
    bool suspendLocalSave = false;
};

} // namespace client
