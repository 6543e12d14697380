#include "game/GameTest.h"
#include "lobby/HomeEntries.h"
#include "modes/letter_challenge/LetterArea.h"
#include "modes/letter_challenge/VaravRules.h"
#include "state/ISimulationManager.h"

namespace client {

class VaravTest : public RunningGameTest {
protected:
    VaravTest() {
        GameState::Player->record.mutable_flags()->insert({"VaravTutorialDialog_Seen", 1});
        Open();
    }
    void Open() {
        HomeEntries::Get().Go(game::KnownETs::FeatureVarav, "test");
        ComeToRest();
    }
    void Place(const std::string& word) {
        auto& letters = *driver.Find("Letters")->Get<LetterArea>();
        letters.Reclaim();
        ComeToRest();
        for (const char letter : word) EXPECT_TRUE(letters.Stage(std::string(1, letter)));
        ComeToRest();
        Tap("place");
    }
    static const game::VaravState& State() { return GameState::Player->record.varav_state(); }
};

TEST_F(VaravTest, ADayIsPlayedToItsEndAndPaysOnce) {
    const std::vector<std::string> words(State().current_words().begin(), State().current_words().end());
    ASSERT_EQ(words.size(), 5u);
    Place(words[0]);
    EXPECT_EQ(State().current_entered_words_size(), 1);
    PressBack(); // whoever leaves in the middle finds everything as it was
    Open();
    for (size_t i = 1; i < words.size(); ++i) {
        EXPECT_FALSE(State().is_completed());
        Place(words[i]);
    }
    EXPECT_TRUE(State().is_completed());
    EXPECT_EQ(State().streak(), 1);
    const int paid = CoinsHeld();
    WrapErrors(Enqueue(game::CreateCompleteVaravCommand()));
    ComeToRest();
    EXPECT_EQ(CoinsHeld(), paid);
    EXPECT_FALSE(game::CanPlayVarav(*GameState::Player, GameTime::Now()));
}

TEST_F(VaravTest, HintsGiveAWordLetterByLetter) {
    GiveCoins(100);
    const int before = CoinsHeld();
    const std::string word = State().current_words(0);
    for (size_t i = 0; i < word.size(); ++i) {
        EXPECT_EQ(State().current_entered_words_size(), 0);
        Tap("hint");
    }
    EXPECT_EQ(State().current_entered_words().at(0), word);
    EXPECT_EQ(CoinsHeld(), before - 5 * int(word.size()));
}

} // namespace client
