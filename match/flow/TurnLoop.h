#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

class Opponent;

/// The whole match as one loop. What a new feature does in a match has its line here; the parts below know nothing of
/// each other.
class TurnLoop : public BoardPart {
public:
    /// The match was left, or is over and was looked at. Says where the player goes.
    platform::Signal<MatchExit> matchDone;

    /// Ends with the match, or with whatever ends the board's tasks. A lesson may say which letters the tray gets.
    platform::Task<void> Play(std::vector<std::string> initialTrayContents);
    void OnSubmitClicked();

    // --- For lessons
    /// While a lesson suppresses the loop it begins the turn itself, and the computer does not answer.
    void SuppressGameLoop(bool suppressed) { isSuppressed = suppressed; }
    bool IsSuppressed() const { return isSuppressed; }
    /// Puts these letters into the tray; what it held goes back into the bag.
    platform::Task<void> DealLetters(std::vector<std::string> letters);
    /// The computer puts letters on these cells, whatever it holds.
    platform::Task<void> TakeBotTurn(std::vector<game::Cell> letters);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// Cells, letters and scores as they are in the match.
    void SetUp();
    /// What the latest turn that the player has seen brought.
    void ShowLastTurn();
    /// What the player has not seen yet.
    platform::Task<void> ShowNews();
    /// Whoever begins his turn in the match's last moment can still end it.
    void AskForTime() const;
    /// Ends with the board's tasks when he is gone. Should he stay after all, the match goes on.
    platform::Task<void> LeaveForHome();
    /// The player's letters appear, and his time runs.
    platform::Task<void> BeginPlayersTurn(std::vector<std::string> initialTrayContents);
    /// One that belongs to this moment comes before the card that begins the turn.
    static platform::Task<void> AwaitLesson();
    platform::Task<void> ShowTurnCard();
    /// An experiment: a newcomer may say once that he knows the game. Then he goes home.
    platform::Task<bool> HasHadEnoughLessons();
    /// Waits until the player is done or his time is over, and nothing keeps the turn open any more.
    platform::Task<void> AwaitTurnEnd();
    /// Whether the player plays on after all.
    platform::Task<bool> IsKeptOpen();
    /// Asks him when all his letters still lie in the tray.
    platform::Task<bool> HasMetDoneByChance();
    platform::Task<void> PlayMiniMatch();
    platform::Task<void> PopulateMyTrayIfNecessary();
    /// Into the tray. An experiment lets the player roll them himself.
    platform::Task<void> BringLetters(std::vector<std::string> letters);
    /// None when nobody here can answer.
    Opponent* OpponentOfMatch() const;
    /// The letters of a board for newcomers are there from the start, and are brought in like drawn ones.
    bool IsCuratedFirstTurn() const;
    /// An experiment: a newcomer's time runs from the first letter that he touches.
    bool IsTimerDelayed() const;
    /// Tells the log when the letters shown are not those that were saved, which changes nothing. A letter was then
    /// lost or doubled between the saved turn and the tray: `TurnLetters::Keep` and whatever called it last are
    /// suspect.
    void LogLetterMismatchBug() const;

    platform::Promise<void> turnEnded;
    bool isSuppressed = false;
};

} // namespace client
