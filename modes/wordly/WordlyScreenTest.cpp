#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "modes/wordly/WordlyLobbyItem.h"
#include "platform/input/Input.h"
#include "simulation/VideoReward.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "state/Tuning.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Seconds;

class WordlyScreenTest : public RunningGameTest {
protected:
    WordlyScreenTest() {
        GameState::Player->record.mutable_flags()->insert({"has_seen_wordly_tutorial", 1});
        Open();
    }

    void Open() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWordly, "test");
        RunUntilIdle();
    }
    void Reopen() {
        PressBack();
        Open();
    }
    static WordlyManager& Manager() { return *ServiceLocator::WordlyManager; }
    const game::WordlyBoardWordState& Word() const {
        return GameState::Player->record.wordly_board_states()
            .at(Manager().EasyBoardEtid())
            .board_word_states()
            .begin()
            ->second;
    }
    std::string WrongGuess() const { return Word().word() == "crane" ? "slate" : "crane"; }
    /// Saves a guess without telling the screen. When the board is opened again, it is as if the game had been killed
    /// right after the guess.
    void EnqueueGuess(const std::string& word) {
        WrapErrors(Enqueue(game::CreateWordlySubmitWordCommand(Manager().EasyBoardEtid(), word, Word().date_offset())));
    }
    void Guess(const std::string& word) {
        driver.Type(word);
        driver.Tap("EnterKey");
        RunUntilIdle();
    }
};

TEST_F(WordlyScreenTest, AWordIsPlayedToItsEndAndThenTheNext) {
    Guess("zzzzz");
    EXPECT_EQ(Word().guesses_size(), 0);
    for (int i = 0; i < 5; ++i) driver.Tap("DeleteKey");
    for (const int guesses : {1, 2}) {
        Guess(WrongGuess());
        EXPECT_EQ(Word().guesses_size(), guesses);
    }
    const auto countKnown = [this](const char* where) {
        return std::ranges::count_if(driver.Find(where)->GetAllBelow<LetterLook>(), [](const auto* letter) {
            return !letter->Letter().empty() && letter->LetterState() != game::WordlyLetterState::Default;
        });
    };
    for (const bool isBack : {false, true}) { // before and after leaving the unfinished word; the guesses must remain
        if (isBack) Reopen();
        EXPECT_EQ(countKnown("gameBoard"), 10) << isBack;
        EXPECT_EQ(countKnown("keyboard"), 5) << isBack;
    }

    const int coinsBefore = CoinsHeld();
    auto& stats =
        *GameState::Player->record.mutable_wordly_board_states()->at(Manager().EasyBoardEtid()).mutable_board_stats();
    // Adds statistics of words that took up to nine guesses, as if the player had bought guesses.
    stats.mutable_completed_guess_counts()->Resize(9, 3);
    Guess(Word().word());
    EXPECT_TRUE(Word().finished());
    EXPECT_EQ(Word().guesses_size(), 3);
    EXPECT_GT(CoinsHeld(), coinsBefore);
    Tap("take");
    EXPECT_EQ(Read("WordlyBoardStatsDialog/guessCountText[6]"), "9") << "words found with seven or more guesses";
    Tap("home");
    Tap("play"); // continues with the next of today's boards
    EXPECT_TRUE(driver.IsShown("HardMode"));
    Guess(WrongGuess());
    EXPECT_LT(driver.Find("gameBoard")->Get<WordlyGameBoard>()->GetWord().size(), 5u) << "a rejected guess is removed";
    game::SetResourceValue(*GameState::Player, game::KnownETs::WordlyPowerupShow, 0, GameTime::Now(),
                           game::GrantContextType::Admin);
    GiveCoins(12 - CoinsHeld());
    Tap("WordlyShow");
    Tap("ok");
    EXPECT_EQ(CoinsHeld(), 0) << "help for a hard word costs twice as much";
    PressBack();
    EXPECT_FALSE(driver.IsShown("WordlyGameScreen"));
    EXPECT_TRUE(driver.IsShown("PlayButton"));
}

TEST_F(WordlyScreenTest, ClosesTheScreenIfThereIsNoWord) {
    PressBack();
    auto& board = GameState::Player->record.mutable_wordly_board_states()->at(Manager().EasyBoardEtid());
    // Makes the stored word too long for the board.
    board.mutable_board_word_states()->begin()->second.set_word("cactus");
    WrapErrors(BeginWordlyGame(Manager().EasyBoardEtid(), "test"));
    RunUntilIdle();
    Tap("AlertDialog/ButtonText");
    EXPECT_FALSE(driver.IsShown("WordlyGameScreen"));
}

TEST_F(WordlyScreenTest, PowerUpsWorkAfterAVisitToAnotherScreen) {
    ServiceLocator::UI->ActiveScene()->ShowScreen("AccountCreationFlow");
    RunUntilIdle();
    ASSERT_FALSE(driver.IsShown("WordlyGameScreen"));
    PressBack();
    Tap("WordlyShow");
    Tap("ok");
    EXPECT_EQ(Word().shown_letters_size(), 1);
}

TEST_F(WordlyScreenTest, EnterInADialogSendsNoGuess) {
    driver.Type(WrongGuess());
    Tap("help");
    platform::Input::Get().PressKey(platform::Key::Enter);
    RunUntilIdle();
    EXPECT_EQ(Word().guesses_size(), 0);
}

TEST_F(WordlyScreenTest, AFoundWordPaysOnceAfterAKilledGame) {
    const int before = CoinsHeld();
    EnqueueGuess(Word().word());
    Reopen();
    const int coinsAfterReward = CoinsHeld();
    EXPECT_GT(coinsAfterReward, before);
    Tap("take");
    Tap("home");
    PressBack();
    WrapErrors(BeginWordlyGame(Manager().EasyBoardEtid(), "test")); // opens the finished board again
    RunUntilIdle();
    EXPECT_TRUE(Word().finished());
    EXPECT_EQ(CoinsHeld(), coinsAfterReward);
    EXPECT_EQ(GameState::Player->record.wordly_global_board_stats().words_played(), 1);
}

TEST_F(WordlyScreenTest, AFoundWordPaysBeforeTheCelebration) {
    const int before = CoinsHeld();
    driver.Type(Word().word());
    driver.Tap("EnterKey");
    engine->Pause();
    Start(); // restarts the game before the rewards are shown
    EXPECT_GT(CoinsHeld(), before);
    EXPECT_TRUE(Word().finished());
}

TEST_F(WordlyScreenTest, AnExtraGuessCostsAVideoThenCoins) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    for (int i = 0; i < 6; ++i) EnqueueGuess(WrongGuess());
    Reopen();
    {
        const game::TestHook none(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Tap("watch");
    }
    EXPECT_FALSE(Word().finished());
    const int before = CoinsHeld();
    {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
        Tap("watch");
    }
    EXPECT_EQ(Word().extra_guesses(), 1);
    EXPECT_EQ(CoinsHeld(), before);
    Guess(WrongGuess());
    GiveCoins(-CoinsHeld());
    (*GameState::Player->record.mutable_flags())["EOT_RV_DailyCount"] =
        game::Tuning(*GameState::Player).match_waiting_rv_daily_limit() - 1;
    {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
        Tap("earn");
    }
    EXPECT_FALSE(driver.IsShown("earn")) << "the daily limit of videos is reached";
    const int earned = CoinsHeld();
    EXPECT_GT(earned, 0);
    GiveCoins(10 - earned);
    TapWithoutCoins("buy");
    Tap("buy");
    EXPECT_EQ(CoinsHeld(), 0);
    Reopen();
    Guess(WrongGuess());
    PressBack(); // declines the offer of another guess
    EXPECT_TRUE(Word().finished());
    EXPECT_TRUE(driver.IsShown("WordlyGameKeepPlayingDialog"));
    EXPECT_TRUE(Manager().IsHardMode(Manager().BoardOf(Manager().GetPlayableBoard()->board_loc_etid())))
        << "a lost board is not offered again";
    CloseOpenDialogs();
    WrapErrors(BeginWordlyGame(Manager().EasyBoardEtid(), "test")); // opens the finished board again
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("WordlyPurchaseGuessPopup")) << "no extra guess is offered for a finished word";
}

TEST_F(WordlyScreenTest, AStreakIsKeptForAVideoOrForItsPrice) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    auto& streak = *GameState::Player->record.mutable_wordly_streak_state();
    *streak.mutable_streak_expires_after() = game::FromDateTime(GameTime::Now(), game::DateType_Local);
    for (const auto& [streakLength, button, price] : {std::tuple(3, "watch", 0), {9, "keep", 15}, {10, "keep", 25}}) {
        SCOPED_TRACE(streakLength);
        streak.set_current_streak(0);
        streak.set_prev_streak(streakLength);
        GiveCoins(price - CoinsHeld());
        Reopen();
        Tap(std::string("KeepStreakDialog/") + button);
        EXPECT_EQ(streak.current_streak(), streakLength);
        EXPECT_EQ(CoinsHeld(), 0);
    }
    streak.set_prev_streak(10);
    Reopen();
    Tap("KeepStreakDialog/CloseButton");
    EXPECT_EQ(game::WordlyStreakToKeep(GameState::Player->record), 10) << "closing the offer does not decline it";
    Reopen();
    Tap("KeepStreakDialog/decline");
    EXPECT_EQ(game::WordlyStreakToKeep(GameState::Player->record), 0) << "a declined offer is not repeated";
}

TEST_F(WordlyScreenTest, QuestLevelsReportTheirResultToTheQuest) {
    static int won;
    won = 0;
    const game::TestHook quest(WordlyManager::HandleQuestResult, [](bool isWon) -> platform::Task<void> {
        won += isWon;
        co_return;
    });
    const int coinsBefore = CoinsHeld(), board = Manager().BoardOf(game::KnownETs::ProgressionQuestWorldyGameBoardLoc);
    std::string previousWord;
    for (int level = 1; level <= 3; ++level) {
        WrapErrors(Manager().RestartBoard(board, 0));
        WrapErrors(BeginWordlyGame(board, "quest", true));
        RunUntilIdle();
        const std::string word =
            GameState::Player->record.wordly_board_states().at(board).board_word_states().at(0).word();
        EXPECT_NE(word, previousWord);
        previousWord = word;
        if (level == 3)
            for (int i = 0; i < 6; ++i) Guess(word == "crane" ? "slate" : "crane");
        else
            Guess(word);
        EXPECT_EQ(won, std::min(level, 2)) << "only the last word is lost";
    }
    EXPECT_EQ(CoinsHeld(), coinsBefore);
    EXPECT_FALSE(GameState::Player->record.has_wordly_streak_state());
    EXPECT_FALSE(GameState::Player->record.has_wordly_global_board_stats());
}

TEST_F(WordlyScreenTest, PowerupsAreChargedAndTheirEffectsStay) {
    using namespace game::KnownETs;
    GiveCoins(4 * 6 - CoinsHeld());
    const auto held = [](int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); };
    driver.Type(WrongGuess());
    Tap("WordlyRemove");
    Tap("ok");
    EXPECT_EQ(Word().guesses_size(), 0) << "typed letters are not submitted";
    EXPECT_EQ(Word().power_up_letter_states_size(), 2);
    for (const auto& [letter, state] : Word().power_up_letter_states()) EXPECT_FALSE(Word().word().contains(letter));
    for (int i = 0; i < 5; ++i) driver.Tap("DeleteKey");
    const int before = held(WordlyPowerupShow);
    Tap("WordlyShow");
    PressBack(); // closes the explanation, which opens on the first tap instead of using the power-up
    EXPECT_EQ(held(WordlyPowerupShow), before);
    Tap("WordlyShow");
    Tap("ok");
    EXPECT_EQ(held(WordlyPowerupShow), before - 1);
    ASSERT_EQ(Word().shown_letters_size(), 1);
    Reopen();
    EXPECT_EQ(driver.Find("gameBoard")->Get<WordlyGameBoard>()->GetWord().size(), 1u) << "the revealed letter is shown";
    for (const char letter : Word().word())
        WrapErrors(Enqueue(game::CreateWordlySetPowerUpLetterStateCommand(Manager().EasyBoardEtid(),
                                                                          Word().date_offset(), std::string(1, letter),
                                                                          int(game::WordlyLetterState::InWord))));
    Reopen();
    Tap("WordlyHighlight");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "no letter is left to mark";
    for (int i = 0; i < 4; ++i) Tap("WordlyShow");
    EXPECT_EQ(CoinsHeld(), 2) << "the reward for the word";
    EXPECT_TRUE(Word().finished()); // the word is submitted automatically when power-ups have shown all its letters
}

TEST_F(WordlyScreenTest, TypingSkipsRevealedLetters) {
    Tap("WordlyShow");
    Tap("ok");
    const std::string word = Word().word();
    const auto shownIndex = std::size_t(Word().shown_letters(0).letter_index());
    driver.Type(std::string(4, word[shownIndex])); // the player can still type the shown letter into the other tiles
    EXPECT_EQ(driver.Find("gameBoard")->Get<WordlyGameBoard>()->GetWord(), std::string(5, word[shownIndex]));
    for (int i = 0; i < 4; ++i) driver.Tap("DeleteKey");
    Guess(word.substr(0, shownIndex) + word.substr(shownIndex + 1));
    EXPECT_TRUE(Word().finished());
}

} // namespace client
