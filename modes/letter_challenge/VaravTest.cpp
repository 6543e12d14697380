#include "app/util/GameFile.h"
#include "game/GameTest.h"
#include "modes/letter_challenge/LetterArea.h"
#include "modes/letter_challenge/LetterSets.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravRules.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "platform/devices/MessageHub.h"
#include "platform/input/Input.h"
#include "simulation/CommandRunner.h"
#include "simulation/VideoReward.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/keyboard/LetterLook.h"
#include "ui/places/HomeEntries.h"

#include <gmock/gmock.h>

#include <regex>

namespace client {

class VaravTest : public RunningGameTest {
protected:
    VaravTest() {
        UnlockByTurns(26); // unlocks the letter challenge
        GameState::Player->record.mutable_flags()->insert({"VaravTutorialDialog_Seen", 1});
        Open();
    }
    void Open() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureVarav, "test");
        RunUntilIdle();
    }
    void PlaceWord(const std::string& word) {
        auto& letters = *driver.Find("Letters")->Get<LetterArea>();
        letters.ReturnAllToTray();
        RunUntilIdle();
        for (const char letter : word) EXPECT_TRUE(letters.Stage(std::string(1, letter)));
        RunUntilIdle();
        Tap("place");
    }
    /// Returns the word that the player has placed in a slot. If the slot has no word, returns the letters that hints
    /// have revealed there.
    std::string ShownLetters(int slot) const {
        std::string letters;
        for (const auto* letter : driver.Find(fmt::format("MyWordSlots[{}]", slot))->GetAllBelow<LetterLook>())
            letters += letter->Letter();
        return letters;
    }
    static const game::VaravState& State() { return GameState::Player->record.varav_state(); }
};

TEST_F(VaravTest, CompletingADayGrantsItsRewardOnce) {
    const std::vector<std::string> words(State().current_words().begin(), State().current_words().end());
    ASSERT_EQ(words.size(), 5u);
    PlaceWord(words[0]);
    EXPECT_EQ(State().current_entered_words_size(), 1);
    PressBack(); // leaves the unfinished challenge, which must keep the word
    Open();
    EXPECT_EQ(ShownLetters(State().current_entered_words().begin()->first), words[0]);
    for (size_t i = 1; i < words.size(); ++i) {
        EXPECT_FALSE(State().is_completed());
        PlaceWord(words[i]);
    }
    EXPECT_TRUE(State().is_completed());
    EXPECT_EQ(State().streak(), 1);
    const int coinsAfterReward = CoinsHeld();
    WrapErrors(Enqueue(game::CreateCompleteVaravCommand()));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsAfterReward);
    EXPECT_FALSE(game::CanPlayVarav(*GameState::Player, GameTime::Now()));
    EXPECT_TRUE(game::CanPlayVarav(*GameState::Player, GameTime::Now() + std::chrono::hours(24)));
}

TEST_F(VaravTest, AStartedDayCanBeFinishedAfterMidnight) {
    ComeBackAfter(UntilMidnight() - platform::Seconds(60));
    CloseOpenDialogs();
    Open();
    const std::vector<std::string> words(State().current_words().begin(), State().current_words().end());
    EXPECT_NE(Read("TimeLeftToday/Label"), "");
    driver.Wait(platform::Seconds(120));
    EXPECT_EQ(Read("TimeLeftToday/Label"), "") << "the countdown disappears after midnight";
    for (const std::string& word : words) PlaceWord(word);
    EXPECT_TRUE(State().is_completed());
    EXPECT_EQ(State().streak(), 1);
}

TEST_F(VaravTest, HintsRevealAWordLetterByLetter) {
    const std::string word = State().current_words(0);
    GiveCoins(-CoinsHeld());
    EXPECT_EQ(Read("HintCostLabel"), "5");
    Tap("hint");
    CloseOpenDialogs(); // closes the shop, which opens since the player has no coins
    GiveCoins(5 * int(word.size()));
    for (size_t i = 0; i < word.size(); ++i) {
        EXPECT_EQ(State().current_entered_words_size(), 0);
        Tap("hint");
    }
    EXPECT_EQ(State().current_entered_words().at(0), word);
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_EQ(State().num_rv_hints(), 0) << "paid hints do not count as hints for videos";
    GiveCoins(5);
    Tap("hint");
    const std::string hintedWord = State().current_hint_states().rbegin()->revealed_word();
    EXPECT_NE(hintedWord, word) << "hints skip words that are already complete";
    driver.Find("Letters")->Get<LetterArea>()->ReturnAllToTray();
    EXPECT_EQ(ShownLetters(1), hintedWord.substr(0, 1)) << "a paid letter stays visible";
    // The hint has revealed the first letter of the word in slot 1. The player places the same word in slot 2.
    WrapErrors(Enqueue(game::CreateSubmitTurnVaravCommand(2, hintedWord)));
    GiveCoins(5);
    Tap("hint");
    EXPECT_NE(State().current_hint_states().rbegin()->revealed_word(), hintedWord)
        << "hints skip words that the player has found";

    for (int slot = 1; slot < 4; ++slot)
        (*GameState::Player->record.mutable_varav_state()->mutable_current_entered_words())[slot] =
            State().current_words(slot);
    GiveCoins(100);
    for (size_t i = 0; i < State().current_words(4).size(); ++i) {
        EXPECT_FALSE(State().is_completed());
        Tap("hint");
    }
    EXPECT_TRUE(State().is_completed()) << "the last letter completes the challenge";
}

TEST_F(VaravTest, WordsCanBeTypedOnAKeyboard) {
    const std::string word = State().current_words(0);
    driver.Type(word.substr(1));
    for (std::size_t i = 1; i < word.size(); ++i) platform::Input::Get().PressKey(platform::Key::Backspace);
    driver.Type(word + word); // the second copy must be ignored, since each letter can be used only once
    EXPECT_EQ(driver.Find("Letters")->Get<LetterArea>()->StagedWord(), word);
    platform::Input::Get().PressKey(platform::Key::Enter);
    RunUntilIdle();
    EXPECT_EQ(State().current_entered_words().at(0), word);
    std::string noWord = word;
    std::ranges::sort(noWord);
    for (const std::string& wrong : {word, noWord}) { // `word` is already placed, `noWord` is not in the dictionary
        driver.Find("Letters")->Get<LetterArea>()->ReturnAllToTray();
        driver.Type(wrong);
        platform::Input::Get().PressKey(platform::Key::Enter);
        RunUntilIdle();
        EXPECT_EQ(State().current_entered_words_size(), 1) << wrong;
    }
}

TEST_F(VaravTest, LettersCanBeDragged) {
    const auto& area = *driver.Find("Letters")->Get<LetterArea>();
    std::string letters = State().current_letters();
    for (size_t i = 0; i < letters.size(); ++i) // removes repeated letters, since the test finds a letter by its name
        while (letters.find(letters[i], i + 1) != letters.npos) letters.erase(letters.find(letters[i], i + 1), 1);
    const auto letterNodeName = [&](int i) { return "letter_" + letters.substr(size_t(i), 1); };
    const auto drag = [&](const std::string& from, const std::string& to) {
        driver.Drag(from, to);
        RunUntilIdle();
    };
    std::vector<platform::Vec2> trayPositions;
    for (int i = 0; i < int(letters.size()); ++i) {
        trayPositions.push_back(driver.Find(letterNodeName(i))->AnchoredPosition());
        Tap(letterNodeName(i));
    }
    for (int i = 0; i < int(letters.size()); ++i) {
        Tap(letterNodeName(i));
        EXPECT_LT((driver.Find(letterNodeName(i))->AnchoredPosition() - trayPositions[size_t(i)]).LengthSquared(), 1)
            << "the letter has not returned to its place";
    }
    drag(letterNodeName(0), "StageArea");
    Tap(letterNodeName(1));
    drag(letterNodeName(2), "StageArea");
    EXPECT_EQ(area.StagedWord(), std::string({letters[0], letters[2], letters[1]}))
        << "a letter can be inserted between others";
    drag(letterNodeName(0), "hint");
    EXPECT_EQ(area.StagedWord(), std::string({letters[2], letters[1]})) << "a letter can be dragged out of the word";
    for (const char* action : {"reclaimed", "shuffled"}) {
        Tap("shuffle");
        std::set<int> positions;
        for (const auto* letter : area.node->GetAllBelow<GameLetter>())
            if (letter->node->IsActive()) positions.insert(int(std::lround(letter->node->AnchoredPosition().x)));
        EXPECT_EQ(positions.size(), State().current_letters().size()) << action << ": two letters overlap";
    }
}

TEST_F(VaravTest, AStreakCanBeKeptForTheShownPrice) {
    static bool hasVideo;
    const game::TestHook videoAvailable(game::FeatureHooks::IsRewardedVideoAvailable, [] { return hasVideo; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    GiveCoins(100);
    auto& state = *GameState::Player->record.mutable_varav_state();
    const struct {
        const char* name;
        const char* answer;
        int streakBefore, paid, streak;
    } cases[] = {{"paid with coins", "keep", 9, 15, 9},
                 {"paid with a video", "watch", 9, 0, 9},
                 {"declined", "decline", 10, 0, 0}}; // the streak is too long to keep it for a video
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        PressBack();
        hasVideo = c.paid == 0;
        state.set_streak(c.streakBefore);
        state.set_last_day_index(state.last_day_index() - 2);
        const int coinsBefore = CoinsHeld();
        Open();
        if (c.paid) EXPECT_EQ(Read("CoinCosts"), std::to_string(c.paid));
        EXPECT_EQ(driver.IsShown("KeepStreakDialog/watch"), hasVideo && c.streakBefore < 10);
        Tap(c.answer);
        EXPECT_EQ(CoinsHeld(), coinsBefore - c.paid);
        EXPECT_EQ(State().streak(), c.streak);
        EXPECT_TRUE(driver.IsShown("VaravView"));
    }
}

TEST_F(VaravTest, KeepingAStreakPastMidnightIsChargedOnce) {
    const game::TestHook noVideos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    GiveCoins(100);
    ComeBackAfter(platform::Seconds(12 * 3600 - 60));
    CloseOpenDialogs();
    auto& state = *GameState::Player->record.mutable_varav_state();
    state.set_streak(5);
    state.set_last_day_index(state.last_day_index() - 2);
    const int coinsBefore = CoinsHeld();
    Open();
    Tap("KeepStreakDialog/CloseButton");
    EXPECT_FALSE(driver.IsShown("VaravView")) << "closing the offer starts no challenge";
    EXPECT_EQ(State().streak(), 5);
    Open();
    driver.Wait(platform::Seconds(120));
    Tap("keep");
    EXPECT_TRUE(driver.IsShown("VaravView"));
    PressBack();
    Open();
    EXPECT_FALSE(driver.IsShown("KeepStreakDialog"));
    EXPECT_EQ(CoinsHeld(), coinsBefore - 15);
    EXPECT_EQ(State().streak(), 5);
}

TEST_F(VaravTest, FlyingWestKeepsTheStreak) {
    PressBack();
    auto& state = *GameState::Player->record.mutable_varav_state();
    state.set_streak(5);
    state.set_last_day_index(state.last_day_index() +
                             1); // as if the player had since travelled west, where it is still the day before
    Open();
    EXPECT_EQ(State().streak(), 5);
}

TEST_F(VaravTest, AWrongClockDoesNotBreakTheStreak) {
    auto& player = *GameState::Player;
    auto& state = *player.record.mutable_varav_state();
    state.set_streak(5);
    state.set_last_day_index(state.last_day_index() - 1);
    for (int slot = 0; slot < game::VaravTuning(player).word_slot_lengths_size(); ++slot)
        (*state.mutable_current_entered_words())[slot] = "word";
    game::CommandTable commands;
    game::AddVaravCommands(commands);
    const game::Time today = GameTime::Now();
    const auto run = [&](game::PlayerCommand command, game::Time when) {
        game::CommandStamps().Stamp(command, when);
        game::RunCommand(commands, player, command);
    };
    const auto start = [&](game::Time when) {
        run(game::CreateStartVaravCommand(game::VaravDay(when), "", {}, false, 0), when);
        return State().streak();
    };
    EXPECT_EQ(start(today + std::chrono::days(300)), 0);
    run(game::CreateCompleteVaravCommand(), today + std::chrono::days(300));
    EXPECT_EQ(game::VaravStreakAtRisk(player, today + std::chrono::days(1)), 0)
        << "the evening with the wrong clock does not break the streak";
    EXPECT_EQ(game::VaravStreakAtRisk(player, today + std::chrono::days(2)), 5)
        << "a missed day puts the streak at risk";
    EXPECT_EQ(start(today + std::chrono::days(1)), 5);
}

TEST_F(VaravTest, VideoHintsAreLimitedPerDay) {
    const game::TestHook videoAvailable(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    PressBack();
    Open();
    const int coinsBefore = CoinsHeld();
    {
        const game::TestHook noVideos(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Tap("hintVideo");
    }
    for (int i = 0; i < 3; ++i) Tap("hintVideo");
    EXPECT_EQ(State().current_hint_states_size(), 3);
    EXPECT_EQ(CoinsHeld(), coinsBefore);
    EXPECT_FALSE(driver.IsShown("hintVideo"));
    const std::string letters = State().current_letters();
    PlaceWord(State().current_words(4));
    PressBack();
    GameState::Player->record.mutable_varav_state()->set_last_day_index(0);
    // This index exceeds the number of letter sets. The game then uses the same sets again.
    GameState::Player->record.mutable_varav_state()->set_daily_challenge_index(1'000'000);
    Open(); // starts a new challenge, since the stored one is from another day
    EXPECT_TRUE(State().current_entered_words().empty());
    EXPECT_TRUE(State().current_hint_states().empty()) << "hints of the last challenge are removed";
    EXPECT_NE(State().current_letters(), letters);
    GameState::Player->record.set_lifetime_spend_cents(1);
    Tap("hintVideo");
    EXPECT_FALSE(driver.IsShown("hintVideo")) << "players who have bought something get only one hint for a video";
}

TEST_F(VaravTest, SchedulesSevenDailyReminders) {
    const std::regex letters("([A-Z] ){6}[A-Z]");
    int reminderDays = 0;
    // Calls this feature directly, without the notifications of other features.
    ServiceLocator::Varav->ScheduleLocalNotifications([&](platform::Time, const std::string&, const std::string& text) {
        reminderDays += std::regex_search(text, letters);
    });
    EXPECT_EQ(reminderDays, 7);
}

TEST_F(VaravTest, RemindsOnTheLastEveningOfAStreak) {
    auto& state = *GameState::Player->record.mutable_varav_state();
    const int today = game::VaravDay(GameTime::Now());
    state.set_streak(3);
    for (int slot = 0; slot < 5; ++slot) (*state.mutable_current_entered_words())[slot] = "tea";
    const struct {
        const char* name;
        int lastDay;
        bool isCompleted;
        std::optional<int> reminderDay;
    } cases[] = {{"not played today", today - 1, true, today},
                 {"completed today", today, true, today + 1},
                 {"begun", today, false, today},
                 {"streak already lost", today - 2, true, std::nullopt}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        state.set_last_day_index(c.lastDay);
        state.set_is_completed(c.isCompleted);
        std::optional<int> reminderDay;
        ServiceLocator::Varav->ScheduleLocalNotifications(
            [&](game::Time at, const std::string&, const std::string& text) {
                if (text.contains("streak")) reminderDay = game::VaravDay(at);
            });
        EXPECT_EQ(reminderDay, c.reminderDay);
    }
    state.set_last_day_index(today);
    {
        const auto tomorrowNight = platform::FromLocalTime(
            platform::GetStartOfDay(platform::ToLocalTime(GameTime::Now())) + std::chrono::minutes(48 * 60 - 30));
        const platform::TestTimeZone east("Pacific/Kiritimati"); // a time zone in which midnight has already passed
        EXPECT_EQ(game::VaravStreakAtRisk(*GameState::Player, tomorrowNight), 0)
            << "travelling east does not break the streak";
    }
    state.set_last_day_index(today - 1);
    EXPECT_EQ(game::VaravStreakAtRisk(*GameState::Player, GameTime::Now()), 0);
    state.mutable_current_entered_words()->erase(4);
    EXPECT_EQ(game::VaravStreakAtRisk(*GameState::Player, GameTime::Now()), 3)
        << "yesterday's challenge was not completed";

    (*state.mutable_current_entered_words())[4] = "tea";
    state.set_last_day_index(today);
    state.set_is_completed(false);
    PressBack();
    Open();
    EXPECT_TRUE(State().is_completed()) << "opening a challenge with all words completes it";
}

/// Tests the challenge with a time limit.
class TimedVaravTest : public VaravTest {
protected:
    TimedVaravTest() {
        PressBack();
        GameState::Player->experiments->ReceiveTarnwickConfig({{"varav", "2"}});
        GameState::Player->record.clear_varav_state();
        Open();
    }
    /// Waits for a fixed time, since the game never becomes idle while the challenge's timer runs.
    void Wait(int seconds) { driver.Wait(platform::Seconds(seconds)); }
    void TapAndWait(std::string_view name) {
        driver.Tap(name);
        Wait(1);
    }
};

TEST_F(TimedVaravTest, MoreTimeCanBeBoughtWhenTimeRunsOut) {
    const game::TestHook noVideos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    GiveCoins(100);
    Wait(5);
    EXPECT_EQ(State().seconds_left(), 180) << "the time does not run before the challenge starts";
    TapAndWait("start");
    Wait(10);
    EXPECT_NEAR(State().seconds_left(), 170, 2);
    PressBack();
    Wait(20);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureVarav, "test");
    EXPECT_NEAR(State().seconds_left(), 170, 3) << "the time stops while the page is closed";
    Wait(180);
    const int coinsBefore = CoinsHeld();
    TapAndWait("keep");
    EXPECT_EQ(CoinsHeld(), coinsBefore - 5);
    EXPECT_GT(State().seconds_left(), 170);
    Wait(190);
    Tap("decline");
    EXPECT_FALSE(driver.IsShown("VaravView"));
    EXPECT_FALSE(game::CanPlayVarav(*GameState::Player, GameTime::Now()));
}

TEST(LetterSetPackerTest, ReportsUnsolvableLetterSets) {
    const TempFolder words, packed;
    ASSERT_TRUE(WriteAllText(words / "dictionary.txt", "mastery\nstream\nsmart\nstare\nstray\nbooks\n"));
    ASSERT_TRUE(WriteAllText(words / "letter_sets.txt", "yetsarm,mastery,stream,smart,tears,books\n"
                                                        "yetsarm,mastery,stream,smart,stare\n"));
    EXPECT_THAT(PackLetterChallenge(words.Path(), packed.Path()),
                testing::UnorderedElementsAre("letter_sets.txt: 1 of 2 lines can be used",
                                              "tears is not in the dictionary",
                                              "books cannot be spelled with yetsarm"));
    EXPECT_TRUE(std::filesystem::is_empty(packed.Path())) << "invalid input writes no files";

    const std::string day = "yetsarm,mastery,stream,smart,stare,stray\n";
    ASSERT_TRUE(WriteAllText(words / "letter_sets.txt", day));
    EXPECT_THAT(PackLetterChallenge(words.Path(), packed.Path()), testing::IsEmpty());
    EXPECT_EQ(ReadAllText(packed / letterSetFile), day);
    const auto dictionary = Dawg<bool>::Load(ReadAllText(packed / dictionaryFile).value());
    EXPECT_TRUE((*dictionary)["books"]) << "the dictionary also contains words that are no answers";
}

} // namespace client
