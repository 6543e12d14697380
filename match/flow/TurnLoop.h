#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

class Opponent;

/// Runs the whole match as one loop, which calls the other parts for the single steps. Call new features of matches
/// from here as well.
class TurnLoop : public BoardPart {
public:
    /// Emitted when the player leaves the match or its result. The argument says where the player goes next.
    platform::Signal<MatchExit> exitChosen;

    /// Runs the match, one turn after another. A lesson can choose the first letters with `initialTrayContents`.
    platform::Task<void> Play(std::vector<std::string> initialTrayContents);
    void OnSubmitClicked();

    // --- For lessons
    /// While the loop is suppressed, the lesson begins the turns, and the bot does not reply.
    void SuppressGameLoop(bool suppressed) { isSuppressed = suppressed; }
    bool IsSuppressed() const { return isSuppressed; }
    /// Puts these letters into the tray. The previous letters of the tray go back into the bag.
    platform::Task<void> DealLetters(std::vector<std::string> letters);
    /// Lets the bot take a turn in which it fills these cells, even if it does not hold their letters. A bot with a
    /// difficulty setting ignores the cells and chooses its own move.
    platform::Task<void> TakeBotTurn(std::vector<game::Cell> cells);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// Sets cells, letters and scores to the state of the match, and begins the phase ShowingUnseenTurn.
    void ResetBoard();
    /// Shows the score of the latest turn that the player has already seen.
    void ShowLastTurn();
    /// Extends the match's deadline if the player's turn begins. Then shows the match intro, the opponent's last turn
    /// and its emoji, but skips those that the player has already seen.
    platform::Task<void> ShowUnseenTurn();
    /// Asks the service to keep the match open long enough for the player's turn.
    void ExtendMatchForTurn() const;
    /// Leaves the board for the home screen. When the board closes, this task is cancelled. It completes only if the
    /// board stays open.
    platform::Task<void> LeaveForHome();
    /// Begins the player's turn: shows the turn card, deals letters and starts the clock.
    platform::Task<void> BeginPlayersTurn(std::vector<std::string> initialTrayContents);
    static platform::Task<void> AwaitLesson();
    platform::Task<void> ShowTurnCard();
    /// Offers new players to skip the tutorial. Returns true if the player has skipped it. The board then closes,
    /// unless a lesson is running.
    platform::Task<bool> OfferToSkipTutorial();
    /// Waits until the player ends the turn. If the player then accepts an offer to continue, such as more time, waits
    /// for the next end. Finally, may offer extra points for the turn.
    platform::Task<void> AwaitTurnEnd();
    /// Shows the offers and questions at the end of a turn. Returns whether the player continues the turn.
    platform::Task<bool> OfferToContinueTurn();
    /// Asks for confirmation if the player submits a turn while all letters are still in the tray. Returns whether the
    /// player continues the turn.
    platform::Task<bool> AskToKeepPlaying();
    platform::Task<void> PlayMiniMatch();
    platform::Task<void> PopulateMyTrayIfNecessary();
    /// Shows how new letters arrive in the tray. In an experiment, they arrive only when the player taps a button.
    platform::Task<void> ShowNewLetters(std::vector<std::string> letters);
    /// Returns the part that plays the opponent; null if there is none.
    Opponent* FindOpponentPart() const;
    /// Whether this is the player's first turn on a hand-picked board, and no letter has been placed yet.
    bool IsCuratedFirstTurn() const;
    /// Whether the clock starts only when the player picks up the first letter. Applies to the first turn of newcomers'
    /// matches, and only in an experiment.
    bool IsTimerDelayed() const;
    /// Logs an error if the player's saved letters differ from the letters on the screen, or if the board has too few
    /// open cells for them.
    void LogLetterMismatchBug() const;

    platform::Promise<void> turnEnded;
    bool isSuppressed = false;
};

} // namespace client
