#include "app/util/Culture.h"
#include "content/PackedContent.h"
#include "game/GameTest.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "platform/core/Files.h"
#include "ui/places/HomeEntries.h"

namespace client {

class WordJumbleTest : public RunningGameTest {
protected:
    WordJumbleTest() {
        UnlockByTurns(45);
        GameState::Player->record.mutable_flags()->insert({"WordJumbleTutorialDialog_Seen", 1});
    }
    void Open() {
        CloseOpenDialogs();
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWordJumble, "test");
        RunUntilIdle();
    }
    void GoToRound(int round) {
        while (game::WordJumbleRound(GameTime::Now()) != round) ComeBackAfter(std::chrono::hours(24));
        CloseOpenDialogs();
    }
    void EnterAnswer(const std::string& answer) {
        driver.Type(answer);
        Tap("EnterKey");
    }
    bool IsPictured(const char* image, const std::string& picture) const {
        return driver.Find(image)->Get<platform::Image>()->sprite == *platform::Sprite::Parse(picture);
    }
    static const WordJumbleManager& Manager() { return *ServiceLocator::WordJumble; }
    static const game::WordJumbleState& Week() { return GameState::Player->record.word_jumble_state(); }
};

TEST_F(WordJumbleTest, AWeekIsPlayedToItsPhrase) {
    GoToRound(0);
    for (int round = 0; round < game::jumblePhraseRound; ++round) {
        SCOPED_TRACE(round);
        GoToRound(round);
        if (round == 3) continue; // the player misses this day
        const std::string pictureAtHome = Manager().TodaysPicture();
        Open();
        const std::string word = Manager().GetPuzzleRoundData()->word;
        EXPECT_EQ(pictureAtHome, JumbleWordPicture(word));
        EXPECT_TRUE(IsPictured("hintIcon", pictureAtHome));
        driver.Type(word.substr(0, 2));
        RunUntilIdle();
        PressBack(); // leaves the unfinished round, which the next line opens again
        Open();
        const int coinsBefore = CoinsHeld();
        EnterAnswer("x");
        EXPECT_FALSE(game::IsJumbleRoundCompleted(Week(), round));
        Tap("DeleteKey");
        EnterAnswer(word.substr(2) + "x"); // the last letter must be ignored, since all tiles are full
        EXPECT_TRUE(game::IsJumbleRoundCompleted(Week(), round));
        EXPECT_EQ(CoinsHeld(), coinsBefore + 2);
        Tap("claim");
        Tap("done");
        EXPECT_FALSE(driver.IsShown("WordJumbleView"));
        Open();
        EXPECT_FALSE(driver.IsShown("WordJumbleView")) << "each day has only one word";
    }
    GoToRound(game::jumblePhraseRound);
    GiveCoins(100);
    Open();
    EXPECT_TRUE(IsPictured("phraseIcon", Manager().TodaysPicture()));
    EXPECT_EQ(Read("phraseLabel"), Manager().GetPuzzleData().prompt);
    auto collectedLetters = Manager().GetCompletedRoundLetters();
    const int missedCount = int(std::ranges::count(collectedLetters, "?")), coinsBefore = CoinsHeld();
    EXPECT_EQ(missedCount, std::ssize(Manager().GetPuzzleData().rounds[3].letterIndices))
        << "only the letters of missed words are for sale";
    for (int index = int(collectedLetters.size()) - 1; index >= 0; --index)
        if (collectedLetters[size_t(index)] == "?") {
            Tap("collected" + std::to_string(std::ranges::find(collectedLetters, "?") - collectedLetters.begin()));
            Tap("collected" + std::to_string(index)); // selects another missed letter instead
            EXPECT_EQ(Read("revealCostLabel"), "4");
            Tap("reveal");
            EXPECT_EQ(Read("collected" + std::to_string(index) + "/enteredLetter"),
                      ToUpper(Manager().GetCompletedRoundLetters()[size_t(index)]));
        }
    EXPECT_EQ(CoinsHeld(), coinsBefore - 4 * missedCount);
    EXPECT_FALSE(Contains(Manager().GetCompletedRoundLetters(), "?"));
    EnterAnswer(Manager().GetPuzzleData().PhraseLetters());
    EXPECT_EQ(CoinsHeld(), coinsBefore - 4 * missedCount + 10);
    Tap("claim");
    Tap("take");
    EXPECT_FALSE(driver.IsShown("WordJumbleView"));
    GoToRound(0);
    EXPECT_TRUE(Manager().CanPlayToday()) << "last week's words do not count for this week";
}

TEST_F(WordJumbleTest, TheCardDisappearsAfterTheLastPuzzle) {
    GoToRound(0);
    Open();
    const auto data = ReadWordJumbleData(*platform::ReadFile(PackedContentFolder() / wordJumbleFile));
    GameState::Player->record.mutable_word_jumble_state()->set_puzzle_index(int(data->puzzles.size()) - 1);
    PressBack();
    Open();
    EXPECT_EQ(Manager().GetPuzzleData().phraseGuess, data->puzzles.back().phraseGuess);
    PressBack();
    ComeBackAfter(std::chrono::days(7));
    EXPECT_FALSE(Manager().IsActive());
    Open();
    EXPECT_FALSE(driver.IsShown("WordJumbleView"));
}

TEST_F(WordJumbleTest, HintsShowLettersWithoutEnteringThem) {
    GoToRound(1);
    GiveCoins(100);
    const int coinsBefore = CoinsHeld();
    Open();
    const std::string word = Manager().GetPuzzleRoundData()->word;
    driver.Type(word.substr(0, 1)); // types the first letter, which hints must then skip
    EXPECT_EQ(Read("hintCostLabel"), "4");
    TapWithoutCoins("hint");
    EXPECT_FALSE(driver.IsShown("letterTiles/hintLetter"));
    for (size_t i = 0; i <= word.size(); ++i) Tap("hint");
    EXPECT_EQ(CoinsHeld(), coinsBefore - 4 * int(word.size() - 1))
        << "the last hint costs nothing, since no letter is left";
    EXPECT_TRUE(driver.IsShown("letterTiles/hintLetter")) << "paid hints stay visible";
    PressBack();
    Open();
    std::string hints;
    for (const auto& letter : Week().hints()) hints += letter;
    EXPECT_EQ(hints, word.substr(1));
    EXPECT_NE(Read("letterTiles/hintLetter"), "");
    EnterAnswer(word.substr(1));
    EXPECT_TRUE(game::IsJumbleRoundCompleted(Week(), 1));
    Tap("claim");
    platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(std::chrono::hours(24)));
    RunUntilIdle();
    Tap("next"); // midnight has passed, so the open page offers the next round
    EXPECT_TRUE(Week().hints().empty()) << "the hints for the last word are removed";
    EnterAnswer(Manager().GetPuzzleRoundData()->word);
    EXPECT_TRUE(game::IsJumbleRoundCompleted(Week(), 2));
}

} // namespace client
