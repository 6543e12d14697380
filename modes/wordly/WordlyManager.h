#pragma once

#include "modes/wordly/WordLists.h"
#include "modes/wordly/WordlyRules.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterWordly(Features& features);

/// A word that can be played: which board it is on, and the key of what the player has done with it.
struct WordlyActiveBoardWord {
    int gameBoardEtid = 0;
    std::string word; // empty when there is none to guess
    int dateOffset = 0;
    std::optional<game::WordlyPeriod> period; // of a board whose word changes

    bool IsValid() const { return !word.empty(); }
};

/// A board that may be played next.
struct NextWordlyBoard {
    WordlyActiveBoardWord word;
    bool isFree = true;
    int coinCost = 0; // in place of a video; 0: only a video opens it

    /// Whether there is a way to begin it now.
    bool CanBegin() const;
};

struct WordlySubmitWordResult {
    enum class State { Error, InvalidWord, InvalidReuseLetter, NoMoreGuesses, ValidGuess, CorrectWord };
    State state = State::Error;
    std::string word; // in lower case
    game::WordlyLetterStates letterStates;
};

/// The word of the day: which one it is, what a guess brings, and how a word ends.
class WordlyManager : public platform::Object {
public:
    /// How a board of the progression quest ended is told to the quest, instead of any reward.
    static inline platform::Task<void> (*HandleQuestResult)(bool isWon) = [](bool) -> platform::Task<void> {
        co_return;
    };

    void Init();
    bool IsFeatureUnlocked() const;

    // --- Boards
    /// The language of the words, which is the player's where we have words in it.
    const std::string& WordLocale() const { return lists.Locale(); }
    /// A board of the list in that language, else in English; 0 for none.
    int GetGameBoardEtid(int boardLocEtid, const std::string& locale) const;
    int BoardOf(int boardLocEtid) const { return GetGameBoardEtid(boardLocEtid, WordLocale()); }
    int EasyBoardEtid() const;
    bool IsHardMode(int gameBoardEtid) const;
    /// Whether another board has to be played first.
    bool IsLocked(int gameBoardEtid) const;
    /// Today's boards of this player: the easy one, then what his variant offers besides.
    std::vector<game::WordlyExtraBoard> BoardsOfTheDay() const;
    /// The first of them that is still to be played. Asking draws no word, nor does the next one.
    std::optional<game::WordlyExtraBoard> GetPlayableBoard() const;
    bool IsTodayPlayable(int gameBoardEtid) const;
    /// Whether there is a word to play, or to look back on.
    bool HasWordToday() const;
    /// The boards that have a word now, in their order.
    platform::Task<std::vector<WordlyActiveBoardWord>> GetWordsOfTheDay();
    /// The first that is still to be played, and what it takes to begin it.
    platform::Task<std::optional<NextWordlyBoard>> GetNextBoard();

    /// Whether the player competes for points with the words of the day.
    bool IsLeaderboardVariant() const;

    // --- Words
    /// For pages that show the word of the day, or how it went.
    static Run CurrentRun();
    /// Draws the board's word when it has none yet, and remembers it.
    platform::Task<WordlyActiveBoardWord> GetActiveWord(int gameBoardEtid);
    platform::Task<void> RestartBoard(int gameBoardEtid, int key);
    static const game::WordlyBoardWordState* FindWordState(const WordlyActiveBoardWord& word);
    static bool IsFinished(const WordlyActiveBoardWord& word);
    static int GuessesLeft(const WordlyActiveBoardWord& word);

    /// Judges a guess and, if it may be made, remembers it.
    platform::Task<WordlySubmitWordResult> SubmitWord(WordlyActiveBoardWord word, std::string guess);
    /// Ends the word, and gives at the same moment what it brings. A word ends once: a second call does nothing.
    /// Whether the player was given the reward of the day now.
    platform::Task<bool> FinishBoard(WordlyActiveBoardWord word, bool isProgressionQuest);

    // --- Sharing
    /// The guesses as rows of squares with a few words; empty for a word that was not found. `source` says in the link
    /// how it was sent. Mail wants it as HTML.
    std::string GetShareString(const WordlyActiveBoardWord& word, std::string_view source, bool isHtml) const;

    /// Reminds of the new word on the next five days; never those who stopped playing.
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    /// Where the board's present word belongs, which may not be drawn yet. None while it has none.
    std::optional<WordlyActiveBoardWord> FindPlace(int gameBoardEtid) const;
    platform::Task<WordlyActiveBoardWord> DrawWord(WordlyActiveBoardWord place);
    WordlySubmitWordResult::State Judge(const WordlyActiveBoardWord& word, const std::string& guess);

    WordLists lists{"en-US"};
};

} // namespace client
