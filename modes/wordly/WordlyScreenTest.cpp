#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "simulation/VideoReward.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"

namespace client {

using platform::Seconds;

class WordlyScreenTest : public RunningGameTest {
protected:
    WordlyScreenTest() {
        GameState::Player->record.mutable_flags()->insert({"has_seen_wordly_tutorial", 1});
        Open();
    }

    void Open() {
        if (screen) platform::DestroyNow(screen->node);
        auto* node = ServiceLocator::UI->AddHUDElement("UI/Wordly/WordlyGameScreen");
        screen = *node->Get<WordlyGameScreen>();
        WrapErrors(screen->OnAboutToShow({}));
        driver.Wait(Seconds(.1));
        screen->OnShown(false);
        driver.Wait(Seconds(.1));
    }
    const game::WordlyBoardWordState& Word() const {
        const int board = ServiceLocator::WordlyManager->EasyBoardEtid();
        return GameState::Player->record.wordly_board_states().at(board).board_word_states().begin()->second;
    }
    void Guess(const std::string& word) {
        driver.Type(word);
        driver.Tap("EnterKey");
        driver.Wait(Seconds(3));
    }
    platform::Ref<WordlyGameScreen> screen;
};

TEST_F(WordlyScreenTest, AWordIsPlayedToItsEnd) {
    Guess("zzzzz");
    EXPECT_EQ(Word().guesses_size(), 0);
    for (int i = 0; i < 5; ++i) driver.Tap("DeleteKey");
    Guess(Word().word() == "crane" ? "slate" : "crane");
    EXPECT_EQ(Word().guesses_size(), 1);

    Open(); // whoever leaves in the middle finds everything as it was
    const int before = CoinsHeld();
    Guess(Word().word());
    EXPECT_TRUE(Word().finished());
    EXPECT_GT(CoinsHeld(), before);
    driver.Wait(Seconds(2));
    driver.Tap("take");
    driver.Wait(Seconds(1));
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<WordlyBoardStatsDialog>());
}

TEST_F(WordlyScreenTest, AGameKilledBeforeTheEndingPaysOnReturnAndOnlyThen) {
    const auto word = Word().word();
    auto& manager = *ServiceLocator::WordlyManager;
    const int before = CoinsHeld(), board = manager.EasyBoardEtid();
    WrapErrors(Enqueue(game::CreateWordlySubmitWordCommand(board, word, Word().date_offset()))); // killed right here
    Open();
    driver.Wait(Seconds(1));
    const int paid = CoinsHeld();
    EXPECT_GT(paid, before);
    Open();
    driver.Wait(Seconds(1));
    EXPECT_EQ(CoinsHeld(), paid);
    EXPECT_EQ(GameState::Player->record.wordly_global_board_stats().words_played(), 1);
}

TEST_F(WordlyScreenTest, AVideoThatFailsDoesNotEndTheWord) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const int board = ServiceLocator::WordlyManager->EasyBoardEtid();
    const std::string wrong = Word().word() == "crane" ? "slate" : "crane";
    for (int i = 0; i < game::ET::Find<game::WordlyGameBoardComponent>(board)->guesses(); ++i)
        WrapErrors(Enqueue(game::CreateWordlySubmitWordCommand(board, wrong, Word().date_offset())));
    Open();
    driver.Wait(Seconds(1));
    driver.Tap("OKButtonText"); // nothing comes
    driver.Wait(Seconds(1));
    EXPECT_FALSE(Word().finished());

    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    driver.Tap("OKButtonText");
    driver.Wait(Seconds(1));
    EXPECT_EQ(Word().extra_guesses(), 1);
    EXPECT_FALSE(Word().finished());
}

TEST_F(WordlyScreenTest, HelpIsPaidForAndStays) {
    GiveCoins(500);
    const auto price =
        WordlyPowerUpPrice(game::KnownETs::WordlyPowerupShow, ServiceLocator::WordlyManager->EasyBoardEtid());
    ASSERT_TRUE(price);
    const int before = game::GetResourceValue(*GameState::Player, price->Etid, GameTime::Now());
    driver.Tap("show");
    driver.Wait(Seconds(.5));
    EXPECT_EQ(game::GetResourceValue(*GameState::Player, price->Etid, GameTime::Now()), before - price->Amount);
    ASSERT_EQ(Word().shown_letters_size(), 1);
    driver.Tap("remove");
    driver.Wait(Seconds(.5));
    EXPECT_EQ(Word().power_up_letter_states_size(), 2);
    for (int i = 0; i < 4; ++i) {
        driver.Tap("show");
        driver.Wait(Seconds(.5));
    }
    driver.Wait(Seconds(3));
    EXPECT_TRUE(Word().finished()); // a row of shown letters sends itself
}

} // namespace client
