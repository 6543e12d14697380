#pragma once

#include "modes/wordly/WordLists.h"
#include "modes/wordly/WordlyRules.h"
#include "platform/core/Task.h"
#include "ui/ObservedRun.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterWordly(Features& features);

/// The current word of a board. `dateOffset` is the number of the word's period, counted from 0; always 0 on boards
/// with random words.
struct WordlyActiveBoardWord {
    int gameBoardEtid = 0;
    std::string word; // the answer; empty if no word is available
    int dateOffset = 0;
    std::optional<game::WordlyPeriod> period; // when the word can be played; nullopt on a board with random words

    bool IsValid() const { return !word.empty(); }
};

/// The board that the player can play next, and its price.
struct NextWordlyBoard {
    WordlyActiveBoardWord word;
    bool isFree = true;
    int coinCost = 0; // coins that the player can pay instead of watching a video; 0 if coins are not accepted

    /// Whether the player can start the board now: it is free, costs coins, or a video is available.
    bool CanBegin() const;
};

struct WordlySubmitWordResult {
    enum class State { Error, InvalidWord, InvalidReuseLetter, NoMoreGuesses, ValidGuess, CorrectWord };
    State state = State::Error;
    std::string word; // the guess in lower case
    game::WordlyLetterStates letterStates;
};

/// Runs the daily words: picks them, evaluates guesses, and grants the rewards.
class WordlyManager : public platform::Object {
public:
    /// Called with the result when a level of the quest ends. The quest sets this function and grants the rewards
    /// itself.
    static inline platform::Task<void> (*HandleQuestResult)(bool isWon) = [](bool) -> platform::Task<void> {
        co_return;
    };

    void Init();
    bool IsFeatureUnlocked() const;

    // --- Boards
    /// Returns the locale of the words: that of the player if it has word lists, else English.
    const std::string& WordLocale() const { return wordLists.Locale(); }
    /// `boardLocEtid` is the id of a record that lists a board for each locale. Returns the id of the board for
    /// `locale` or, if there is none, of the English one; 0 if there is neither.
    int GetGameBoardEtid(int boardLocEtid, const std::string& locale) const;
    /// Returns the id of the board for WordLocale().
    int BoardOf(int boardLocEtid) const { return GetGameBoardEtid(boardLocEtid, WordLocale()); }
    int EasyBoardEtid() const;
    bool IsHardMode(int gameBoardEtid) const;
    /// Whether the board is locked because the player first has to play a word on a certain other board.
    bool IsLocked(int gameBoardEtid) const;
    /// Returns today's boards in order: the easy one, followed by those that the player's experiment variant adds.
    std::vector<game::WordlyExtraBoard> BoardsOfTheDay() const;
    /// Returns the first of today's boards that the player has not finished. The board may have no word yet.
    std::optional<game::WordlyExtraBoard> GetPlayableBoard() const;
    bool IsTodayPlayable(int gameBoardEtid) const;
    /// Whether the player can play one of today's words, or has already begun or finished the easy one.
    bool HasWordToday() const;
    /// Returns the words of today's boards, in order.
    platform::Task<std::vector<WordlyActiveBoardWord>> GetWordsOfTheDay();
    /// Returns the first of today's boards that the player has not finished, with its price.
    platform::Task<std::optional<NextWordlyBoard>> GetNextBoard();

    /// Whether the daily leaderboard is enabled for the player and its event is running.
    bool IsLeaderboardVariant() const;

    // --- Words
    /// Returns the period of the current daily word. Screens observe it, so that they refresh when a new word begins.
    static Run CurrentRun();
    /// Returns the board's current word. If there is none yet, picks and stores one. The word is empty if the board
    /// cannot be played, for example because it has not started yet.
    platform::Task<WordlyActiveBoardWord> GetActiveWord(int gameBoardEtid);
    platform::Task<void> RestartBoard(int gameBoardEtid, int dateOffset);
    static const game::WordlyBoardWordState* FindWordState(const WordlyActiveBoardWord& word);
    static bool IsFinished(const WordlyActiveBoardWord& word);
    static int GuessesLeft(const WordlyActiveBoardWord& word);

    /// Evaluates a guess. If it is valid, stores it in the player's record.
    platform::Task<WordlySubmitWordResult> SubmitWord(WordlyActiveBoardWord word, std::string guess);
    /// Stores that the player has finished the word. Grants the daily reward if the player found the word, except in a
    /// progression quest. Returns whether the reward was granted.
    platform::Task<bool> FinishBoard(WordlyActiveBoardWord word, bool isProgressionQuest);

    // --- Sharing
    /// Returns a text for sharing: the guesses as rows of coloured squares, a short sentence and a link. Returns an
    /// empty string if the player did not find the word. `source` is added to the link. `isHtml` is set for e-mails.
    std::string GetShareString(const WordlyActiveBoardWord& word, std::string_view source, bool isHtml) const;

    /// Schedules a notification of the new word for each of the next five days. Does nothing if the player has not
    /// played for more than five days.
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    /// Returns the board with its current period, but with an empty `word`. Returns none if the board is unknown, or if
    /// none of its periods is running.
    std::optional<WordlyActiveBoardWord> FindWordSlot(int gameBoardEtid) const;
    platform::Task<WordlyActiveBoardWord> PickWord(WordlyActiveBoardWord slot);
    WordlySubmitWordResult::State EvaluateGuess(const WordlyActiveBoardWord& word, const std::string& guess);

    WordLists wordLists{"en-US"};
};

} // namespace client
