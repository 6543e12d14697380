#include "content/ContentDates.h"
#include "game/GameTest.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyManager.h"
#include "modes/wordly/WordlyPowerUps.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"

namespace client {

using namespace std::chrono_literals;
using State = WordlySubmitWordResult::State;

class WordlyTest : public RunningGameTest {
protected:
    static void SetClock(game::Time time) {
        const auto sinceEpoch = std::chrono::nanoseconds(time - platform::UnixEpoch);
        ASSERT_TRUE(ServiceLocator::Time->Synchronize(std::to_string(sinceEpoch.count())));
    }
    template <class T> T WaitFor(const platform::Task<T>& task) {
        for (int frame = 0; frame < 100 && !task.IsReady(); ++frame) driver.Wait(platform::Seconds(.01));
        return task.Result();
    }
    State Guess(const WordlyActiveBoardWord& word, const std::string& guess) {
        return WaitFor(manager->SubmitWord(word, guess)).state;
    }
    WordlyActiveBoardWord Today() { return WaitFor(manager->GetActiveWord(manager->EasyBoardEtid())); }
    const game::Player& Record() const { return GameState::Player->record; }

    const std::shared_ptr<WordlyManager> manager = ServiceLocator::WordlyManager;
    static inline int achievements = 0;
    const game::TestHook<decltype(game::FeatureHooks::ScoreAchievements)> counted{
        game::FeatureHooks::ScoreAchievements,
        [](auto, std::vector<game::ActionProperty>) -> platform::Task<game::Scored> {
            ++achievements;
            co_return game::Scored();
        }};
};

TEST_F(WordlyTest, ADayHasOneWordAndThenTheHardOne) {
    EXPECT_EQ(WordLists::PlayableLocale("de-DE"), "en-US") << "languages without words use those of another language";
    const auto word = Today();
    ASSERT_TRUE(word.IsValid());
    EXPECT_EQ(Today().word, word.word);
    EXPECT_EQ(Guess(word, "zzzzz"), State::InvalidWord);
    EXPECT_EQ(Guess(word, "four"), State::Error);
    EXPECT_EQ(manager->GuessesLeft(word), 6);
    EXPECT_EQ(Guess(word, word.word == "CRANE" ? "SLATE" : "CRANE"), State::ValidGuess);
    EXPECT_EQ(manager->GuessesLeft(word), 5);
    EXPECT_EQ(Guess(word, word.word), State::CorrectWord);
    WaitFor(manager->FinishBoard(word, false));

    const auto next = manager->GetPlayableBoard();
    ASSERT_TRUE(next);
    const auto hard = WaitFor(manager->GetActiveWord(manager->BoardOf(next->board_loc_etid())));
    EXPECT_TRUE(manager->IsHardMode(hard.gameBoardEtid));
    const auto words = WordLists("en-US").Answers("easy");
    const auto guessWith = [&](bool hasLettersOfIt) {
        return *std::ranges::find_if(words, [&](const auto& guess) {
            return guess != hard.word && (guess.find_first_of(hard.word) != guess.npos) == hasLettersOfIt;
        });
    };
    EXPECT_EQ(Guess(hard, guessWith(true)), State::ValidGuess);
    EXPECT_EQ(Guess(hard, guessWith(false)), State::InvalidReuseLetter);
    EXPECT_EQ(Guess(hard, hard.word), State::CorrectWord);
    EXPECT_TRUE(WaitFor(manager->FinishBoard(hard, false))) << "the hard word also pays";
    std::set<std::string> wordsOfThreeDays{word.word};
    for (int day = 0; day < 2; ++day) {
        SetClock(GameTime::Now() + 24h);
        EXPECT_TRUE(wordsOfThreeDays.insert(Today().word).second) << day;
    }
    GameState::Player->record.mutable_wordly_shared_state()->set_easy_index(int(words.size()) - 1);
    SetClock(GameTime::Now() + 24h);
    EXPECT_EQ(Today().word, words.front()) << "the list starts again after its last word";
    std::set<std::string> hardWords;
    // The first step skips more days than there are hard words. The day after that must still have a new word.
    for (const auto later : {24h * 1000, 24h}) {
        SetClock(GameTime::Now() + later);
        hardWords.insert(WaitFor(manager->GetActiveWord(hard.gameBoardEtid)).word);
    }
    EXPECT_EQ(hardWords.size(), 2u);
}

TEST_F(WordlyTest, NoWordBeginsAfterThePlayerContinuedElsewhere) {
    // The game rejects all commands from now on, as when the player has continued on another device.
    ServiceLocator::SimulationManager->Panic("the service has ended the session");
    SetClock(GameTime::Now() + 24h);
    EXPECT_FALSE(Today().IsValid());
}

TEST_F(WordlyTest, AWordPaysOnce) {
    const auto word = Today();
    achievements = 0;
    const int before = CoinsHeld();
    Guess(word, word.word);
    EXPECT_TRUE(WaitFor(manager->FinishBoard(word, false)));
    const int after = CoinsHeld();
    EXPECT_GT(after, before);
    EXPECT_FALSE(WaitFor(manager->FinishBoard(word, false)));
    EXPECT_EQ(CoinsHeld(), after);
    EXPECT_EQ(achievements, 1);
    EXPECT_EQ(Record().wordly_global_board_stats().words_played(), 1);
    EXPECT_EQ(Record().wordly_streak_state().current_streak(), 1);
}

TEST_F(WordlyTest, ALostWordPaysNothingAndEndsTheStreakUntilItIsBoughtBack) {
    GameState::Player->record.mutable_wordly_streak_state()->set_current_streak(3);
    const auto found = Today();
    Guess(found, found.word);
    SetClock(GameTime::Now() + 24h);
    EXPECT_TRUE(WaitFor(manager->FinishBoard(found, false))) << "a word found yesterday can still be finished";
    const auto word = Today();
    achievements = 0;
    for (int i = 0; i < 6; ++i) Guess(word, word.word == "crane" ? "slate" : "crane");
    EXPECT_EQ(Guess(word, word.word), State::NoMoreGuesses);
    const int before = CoinsHeld();
    EXPECT_FALSE(WaitFor(manager->FinishBoard(word, false)));
    EXPECT_EQ(achievements, 1) << "a lost word also counts for achievements";
    EXPECT_EQ(CoinsHeld(), before);
    EXPECT_EQ(game::WordlyStreakToKeep(Record()), 4);
    const int price = game::WordlyKeepStreakPrice(*GameState::Player, 4).coins;
    GiveCoins(price - CoinsHeld());
    // The player has found another word since the streak was lost.
    GameState::Player->record.mutable_wordly_streak_state()->set_current_streak(1);
    WaitFor(Enqueue(game::CreateWordlyKeepStreakCommand(true, price)));
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_EQ(Record().wordly_streak_state().current_streak(), 5);
    EXPECT_EQ(game::WordlyStreakToKeep(Record()), 0);
}

TEST_F(WordlyTest, ExtraGuessesBecomeMoreExpensive) {
    const auto word = Today();
    GiveCoins(5 + 10 + 20 + 20 - CoinsHeld());
    for (const int price : {5, 10, 20, 20}) {
        const int before = CoinsHeld();
        EXPECT_EQ(game::WordlyExtraGuessCost(*GameState::Player, word.gameBoardEtid, word.dateOffset, GameTime::Now()),
                  price);
        WaitFor(Enqueue(game::CreateWordlyPurchaseExtraGuessCommand(word.gameBoardEtid, word.dateOffset, false)));
        EXPECT_EQ(CoinsHeld(), before - price);
    }
    EXPECT_EQ(manager->GuessesLeft(word), 10);
}

TEST_F(WordlyTest, PowerupsThatRevealNothingAreNotOffered) {
    using namespace game::KnownETs;
    const auto word = Today();
    KnownLetters known;
    std::vector<std::string> keys;
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        keys.emplace_back(1, letter);
        known[keys.back()] = game::WordlyLetterState::InWord;
    }
    for (const int powerUp : {WordlyPowerupRemove, WordlyPowerupHighlight}) {
        EXPECT_TRUE(CanWordlyPowerUpHelp(powerUp, word, {}, keys));
        EXPECT_FALSE(CanWordlyPowerUpHelp(powerUp, word, known, keys));
    }
    EXPECT_TRUE(CanWordlyPowerUpHelp(WordlyPowerupShow, word, known, keys));
    const auto marked = WordlyPowerUpEffect(WordlyPowerupHighlight, word, {}, keys);
    EXPECT_TRUE(word.word.contains(marked.at(0).wordly_set_powerup_letter_state().letter()))
        << "the marked letter is part of the word";
    for (const auto& guess : {word.word.substr(0, 3) + "--", "---" + word.word.substr(3)})
        WaitFor(Enqueue(game::CreateWordlySubmitWordCommand(word.gameBoardEtid, guess, word.dateOffset)));
    EXPECT_FALSE(CanWordlyPowerUpHelp(WordlyPowerupShow, word, known, keys))
        << "the player knows the places of all letters";
}

TEST_F(WordlyTest, PlayTimeExcludesTimeAwayFromTheWord) {
    const auto word = Today();
    const auto advanceTime = [&](std::chrono::seconds time) { SetClock(GameTime::Now() + time); };
    const auto enter = [&] {
        WaitFor(Enqueue(game::CreateWordlyBoardEnterCommand(word.gameBoardEtid, word.dateOffset)));
    };
    const auto leave = [&] {
        WaitFor(Enqueue(game::CreateWordlyBoardExitCommand(word.gameBoardEtid, word.dateOffset)));
    };
    enter();
    advanceTime(30s);
    leave();
    advanceTime(1h);
    leave();
    enter();
    advanceTime(60s);
    Guess(word, word.word);
    WaitFor(manager->FinishBoard(word, false));
    advanceTime(1h);
    leave();
    EXPECT_NEAR(manager->FindWordState(word)->play_time_ms(), 90'000, 900);
    EXPECT_EQ(Record().wordly_global_board_stats().play_time_best(), 90);
}

TEST_F(WordlyTest, TheResultIsSharedAsRowsOfSquares) {
    const auto word = Today();
    EXPECT_EQ(manager->GetShareString(word, "s", false), "");
    Guess(word, word.word);
    EXPECT_TRUE(manager->GetShareString(word, "s", false).ends_with("\n🟩🟩🟩🟩🟩"));
    EXPECT_TRUE(manager->GetShareString(word, "e", true).ends_with("<br>🟩🟩🟩🟩🟩"));
}

TEST_F(WordlyTest, AStoredWordOfTheWrongLengthIsIgnored) {
    const auto word = Today();
    auto& board = GameState::Player->record.mutable_wordly_board_states()->at(word.gameBoardEtid);
    board.mutable_board_word_states()->at(word.dateOffset).set_word("cactus");
    EXPECT_FALSE(Today().IsValid());
    EXPECT_FALSE(manager->IsTodayPlayable(word.gameBoardEtid));
}

} // namespace client
