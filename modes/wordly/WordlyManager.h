#pragma once

#include "modes/wordly/WordLists.h"
#include "modes/wordly/WordlyRules.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterWordly(Features& features);

/// A word on a board. `dateOffset` is the key of the player's progress with it.
struct WordlyActiveBoardWord {
    int gameBoardEtid = 0;
    std::string word; // empty when there is none to guess
    int dateOffset = 0;
    std::optional<game::WordlyPeriod> period; // nullopt on a board with random words

    bool IsValid() const { return !word.empty(); }
};

/// A board that may be played next.
struct NextWordlyBoard {
    WordlyActiveBoardWord word;
    bool isFree = true;
    int coinCost = 0; // price instead of a video; 0 if only a video opens the board

    /// Whether the board can be started now, free or paid for.
    bool CanBegin() const;
};

struct WordlySubmitWordResult {
    enum class State { Error, InvalidWord, InvalidReuseLetter, NoMoreGuesses, ValidGuess, CorrectWord };
    State state = State::Error;
    std::string word; // in lower case
    game::WordlyLetterStates letterStates;
};

/// Runs the word of the day: picks words, evaluates guesses and finishes boards.
class WordlyManager : public platform::Object {
public:
    /// Reports the result of a quest's board to the quest, which replaces any reward.
    static inline platform::Task<void> (*HandleQuestResult)(bool isWon) = [](bool) -> platform::Task<void> {
        co_return;
    };

    void Init();
    bool IsFeatureUnlocked() const;

    // --- Boards
    /// Returns the locale of the words: the player's if there are words for it, else English.
    const std::string& WordLocale() const { return lists.Locale(); }
    /// Returns the board for the locale, else the English one; 0 for none.
    int GetGameBoardEtid(int boardLocEtid, const std::string& locale) const;
    int BoardOf(int boardLocEtid) const { return GetGameBoardEtid(boardLocEtid, WordLocale()); }
    int EasyBoardEtid() const;
    bool IsHardMode(int gameBoardEtid) const;
    /// Whether another board has to be played first.
    bool IsLocked(int gameBoardEtid) const;
    /// Returns today's boards: the easy one, then those of the player's variant.
    std::vector<game::WordlyExtraBoard> BoardsOfTheDay() const;
    /// Returns the first of today's boards still to be played. Neither this nor IsTodayPlayable() picks a word for it.
    std::optional<game::WordlyExtraBoard> GetPlayableBoard() const;
    bool IsTodayPlayable(int gameBoardEtid) const;
    /// Whether today has a word to play or to look at again.
    bool HasWordToday() const;
    /// Returns the words of today's boards, in order.
    platform::Task<std::vector<WordlyActiveBoardWord>> GetWordsOfTheDay();
    /// Returns the first board still to be played, with its price.
    platform::Task<std::optional<NextWordlyBoard>> GetNextBoard();

    /// Whether the player is in the leaderboard variant and its event is running.
    bool IsLeaderboardVariant() const;

    // --- Words
    /// Returns the period of the current word, for screens that show it.
    static Run CurrentRun();
    /// Returns the board's word. Picks and stores one if there is none yet.
    platform::Task<WordlyActiveBoardWord> GetActiveWord(int gameBoardEtid);
    platform::Task<void> RestartBoard(int gameBoardEtid, int key);
    static const game::WordlyBoardWordState* FindWordState(const WordlyActiveBoardWord& word);
    static bool IsFinished(const WordlyActiveBoardWord& word);
    static int GuessesLeft(const WordlyActiveBoardWord& word);

    /// Evaluates a guess, and stores it if it is valid.
    platform::Task<WordlySubmitWordResult> SubmitWord(WordlyActiveBoardWord word, std::string guess);
    /// Finishes the word and grants its rewards together. A second call does nothing. Returns whether the daily reward
    /// was granted now.
    platform::Task<bool> FinishBoard(WordlyActiveBoardWord word, bool isProgressionQuest);

    // --- Sharing
    /// Returns the guesses as rows of squares, with a short text and a link; empty for a word that was not found.
    /// `source` goes into the link. E-mails use HTML.
    std::string GetShareString(const WordlyActiveBoardWord& word, std::string_view source, bool isHtml) const;

    /// Schedules notifications of new words for the next five days, unless the player last played more than five days
    /// ago.
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    /// Returns the board's current period and key, but no word, since it may not have been picked yet. Returns nullopt
    /// if the board has no word now.
    std::optional<WordlyActiveBoardWord> FindWordSlot(int gameBoardEtid) const;
    platform::Task<WordlyActiveBoardWord> PickWord(WordlyActiveBoardWord slot);
    WordlySubmitWordResult::State EvaluateGuess(const WordlyActiveBoardWord& word, const std::string& guess);

    WordLists lists{"en-US"};
};

} // namespace client
