#include "economy/EconomyTest.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyGameScreen.h"

namespace client {

using platform::Seconds;

class WordlyScreenTest : public EconomyTest {
protected:
    WordlyScreenTest() {
        ServiceLocator::WordlyManager = std::make_shared<WordlyManager>();
        Open();
    }
    ~WordlyScreenTest() override { ServiceLocator::WordlyManager = nullptr; }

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

} // namespace client
