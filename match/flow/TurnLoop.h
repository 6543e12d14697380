#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

class Opponent;

/// The whole match as one loop. A new feature of matches is called from here; the parts below do not know each other.
class TurnLoop : public BoardPart {
public:
    /// Sent when the player leaves the match or its result, with the destination.
    platform::Signal<MatchExit> matchDone;

    /// Completes with the match, or is cancelled with the board's tasks. A lesson may choose the first letters of the
    /// tray.
    platform::Task<void> Play(std::vector<std::string> initialTrayContents);
    void OnSubmitClicked();

    // --- For lessons
    /// While the loop is suppressed, the lesson begins the turns, and the bot does not reply.
    void SuppressGameLoop(bool suppressed) { isSuppressed = suppressed; }
    bool IsSuppressed() const { return isSuppressed; }
    /// Puts these letters into the tray; what it held goes back into the bag.
    platform::Task<void> DealLetters(std::vector<std::string> letters);
    /// Lets the bot fill these cells, regardless of its letters.
    platform::Task<void> TakeBotTurn(std::vector<game::Cell> letters);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// Sets cells, letters and scores to the state of the match.
    void SetUp();
    /// Shows the score of the latest turn that the player has already seen.
    void ShowLastTurn();
    /// Shows what has happened since the player's last visit.
    platform::Task<void> ShowUnseenTurn();
    /// Extends the match at the service, so that a turn that begins at the last moment can be finished.
    void ExtendMatchForTurn() const;
    /// Leaves the board, which cancels this task. If the player stays after all, the match goes on.
    platform::Task<void> LeaveForHome();
    /// Begins the player's turn: shows the turn card, deals letters and starts the clock.
    platform::Task<void> BeginPlayersTurn(std::vector<std::string> initialTrayContents);
    /// Waits for a lesson that has to come before the turn card.
    static platform::Task<void> AwaitLesson();
    platform::Task<void> ShowTurnCard();
    /// An experiment: offers a newcomer once to skip the tutorial. Returns whether the player did so, and goes home.
    platform::Task<bool> OfferToSkipTutorial();
    /// Waits until the player is done or the time is over, and nothing keeps the turn open.
    platform::Task<void> AwaitTurnEnd();
    /// Shows the offers and questions at the end of a turn. Returns whether the player continues the turn.
    platform::Task<bool> OfferToContinueTurn();
    /// Asks for confirmation if all letters are still in the tray. Returns whether the player continues.
    platform::Task<bool> AskToKeepPlaying();
    platform::Task<void> PlayMiniMatch();
    platform::Task<void> PopulateMyTrayIfNecessary();
    /// Brings letters into the tray. In an experiment the player rolls them with a button.
    platform::Task<void> BringLetters(std::vector<std::string> letters);
    /// Returns the part that plays the opponent; null if there is none.
    Opponent* OpponentOfMatch() const;
    /// Whether the letters of a newcomer's board are still to be brought in. They are dealt with the board, but shown
    /// like drawn ones.
    bool IsCuratedFirstTurn() const;
    /// An experiment: a newcomer's clock only starts with the first letter that is touched.
    bool IsTimerDelayed() const;
    /// Logs if the letters shown differ from the saved ones. A letter was then lost or duplicated between the saved
    /// turn and the tray: check the last caller of `TurnLetters::Save`.
    void LogLetterMismatchBug() const;

    platform::Promise<void> turnEnded;
    bool isSuppressed = false;
};

} // namespace client
