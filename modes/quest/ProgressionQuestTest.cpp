#include "modes/quest/ProgressionQuest.h"

#include "app/GameConstants.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "modes/quest/ProgressionQuestDialogs.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "modes/solo/rules/SoloBoards.h"
#include "modes/wordly/WordlyManager.h"
#include "platform/core/Dates.h"
#include "simulation/CommandRunner.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

/// Tests the rules with a weekly quest that is open during the first three days of each week. Rounds last a day,
/// followed by a cooldown of four hours.
class ProgressionQuestRulesTest : public testing::Test {
protected:
    ProgressionQuestRulesTest() {
        AddProgressionQuestCommands(commands);
        AddQuest(4);
        templates->Add(KnownETs::Coins, "e_coins",
                       R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
    }

    void AddQuest(int levels) {
        templates->Add(KnownETs::FeatureProgressionQuest, "e_quest",
                       R"({"progressionQuest": {"configs": [{
            "schedule": {"startTime": "1000000000", "duration": "259200", "recurDuration": "604800",
                         "roundDuration": "86400", "roundCooldown": "14400"},
            "totalPlayers": 20, "coinReward": 60, "minWinners": 4, "maxWinners": 4,
            "reviveCosts": [{"minLevel": 3, "coinCost": 3}, {"minLevel": 1, "maxLevel": 1, "coinCost": 8}],
            "levels": )" + std::to_string(levels) +
                           "}]}}");
    }
    void Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, *player, command).successful());
    }
    void WinLevels(int levels) {
        for (int i = 0; i < levels; ++i) Run(CreateProgressionQuestLevelFinishedCommand(true));
    }
    QuestRoundState State() const { return GetRoundState(*player, now); }
    int Coins() const { return GetCoins(*player, now); }
    const ProgressionQuestConfig& Config() const { return *FindQuestConfig(*player, now); }

    Time now = platform::FromUnixTime(1'000'000'000 + 604'800 * 5 + 60);
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

TEST_F(ProgressionQuestRulesTest, IsOpenForSomeDaysOfEachPeriod) {
    const struct {
        const char* name;
        std::int64_t secondsAfterStart;
        bool isOpen;
    } cases[] = {{"before the first period", -1, false},   {"first second", 0, true},
                 {"last open second", 259'200, true},      {"first closed second", 259'201, false},
                 {"ten years later", 604'800 * 520, true}, {"one second before that", 604'800 * 520 - 1, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        now = platform::FromUnixTime(1'000'000'000 + c.secondsAfterStart);
        EXPECT_EQ(FindQuestConfig(*player, now) != nullptr, c.isOpen);
    }
}

TEST_F(ProgressionQuestRulesTest, OpponentsDecreaseAndStayTheSame) {
    Run(CreateStartProgressionQuestRoundCommand());
    const auto opponents = MakeQuestOpponents(Config(), GetQuestRound(*player, now));
    ASSERT_EQ(opponents.botsAtEachLevel.size(), 5u);
    EXPECT_EQ(opponents.botsAtEachLevel[0].size(), 19u);
    for (size_t i = 1; i < 5; ++i) {
        EXPECT_LE(opponents.botsAtEachLevel[i].size(), opponents.botsAtEachLevel[i - 1].size());
        EXPECT_TRUE(std::ranges::includes(opponents.botsAtEachLevel[i - 1], opponents.botsAtEachLevel[i]));
    }
    EXPECT_NEAR(double(opponents.botsAtEachLevel[4].size()), 4, 2);
    WinLevels(2);
    EXPECT_EQ(MakeQuestOpponents(Config(), GetQuestRound(*player, now)).botsAtEachLevel, opponents.botsAtEachLevel);
}

TEST_F(ProgressionQuestRulesTest, ThePrizeWaitsAndIsPaidOnce) {
    Run(CreateStartProgressionQuestRoundCommand());
    Run(CreateProgressionQuestRoundOverCommand(true)); // must be ignored, since the round is not finished
    WinLevels(3);
    EXPECT_EQ(Coins(), 0);
    WinLevels(1);
    Run(CreateProgressionQuestLostCommand()); // comes from a board that was still open, and must be ignored
    now += std::chrono::days(30);
    EXPECT_EQ(State(), QuestRoundState::Claimable);
    Run(CreateStartProgressionQuestRoundCommand());
    Run(CreateProgressionQuestRoundOverCommand(false));
    const int share = GetQuestReward(Config(), GetQuestRound(*player, now));
    EXPECT_GE(share, 8);
    const auto winners = MakeQuestOpponents(Config(), GetQuestRound(*player, now)).botsAtEachLevel.back().size() + 1;
    EXPECT_LE(share * int(winners), 60);
    for (int i = 0; i < 3; ++i) Run(CreateProgressionQuestRoundOverCommand(true));
    EXPECT_EQ(Coins(), share);
}

TEST_F(ProgressionQuestRulesTest, ARoundCanBeWonAfterTheContentLosesLevels) {
    for (const int levelsWon : {3, 4}) {
        SCOPED_TRACE(levelsWon);
        AddQuest(4);
        Run(CreateStartProgressionQuestRoundCommand());
        WinLevels(levelsWon);
        AddQuest(2);
        WinLevels(1);
        EXPECT_EQ(State(), QuestRoundState::Claimable);
        EXPECT_EQ(StageOf(Config(), GetQuestRound(*player, now).level_index()), 2);
        const int coinsBefore = Coins();
        Run(CreateProgressionQuestRoundOverCommand(true));
        EXPECT_GT(Coins(), coinsBefore);
        now += std::chrono::days(7);
    }
}

TEST_F(ProgressionQuestRulesTest, AfterALossThePlayerPaysOrWaits) {
    Run(CreateStartProgressionQuestRoundCommand());
    WinLevels(1);
    EXPECT_EQ(GetReviveCost(Config(), 1), 3);
    EXPECT_EQ(GetReviveCost(Config(), 2), 100) << "the default price, since the content sets none for this level";
    EXPECT_EQ(GetReviveCost(Config(), 3), 8);
    Run(CreateProgressionQuestLostCommand());
    WinLevels(1); // must be ignored after a lost level
    EXPECT_EQ(GetQuestRound(*player, now).level_index(), 1);
    Run(CreateProgressionQuestResumeCommand());
    Run(CreateProgressionQuestResumeCommand()); // the button was tapped twice
    EXPECT_EQ(GetQuestRound(*player, now).level_index(), 2);

    Run(CreateProgressionQuestLostCommand());
    Run(CreateProgressionQuestRoundOverCommand(false));
    EXPECT_EQ(State(), QuestRoundState::RoundOver);
    now += 3h;
    Run(CreateProgressionQuestRoundOverCommand(false)); // executed twice, which must not extend the cooldown
    now += 1h + 1s;
    EXPECT_EQ(State(), QuestRoundState::NotStarted);
    Run(CreateStartProgressionQuestRoundCommand());
    now += 27h;
    EXPECT_EQ(State(), QuestRoundState::RoundOver) << "a round that takes too long is lost";
    now -= std::chrono::days(7 * 50); // the clock was ahead and is corrected
    EXPECT_EQ(State(), QuestRoundState::NotStarted);
}

TEST_F(ProgressionQuestRulesTest, ARevivedLastLevelWins) {
    Run(CreateStartProgressionQuestRoundCommand());
    WinLevels(3);
    Run(CreateProgressionQuestLostCommand());
    Run(CreateProgressionQuestResumeCommand());
    EXPECT_EQ(State(), QuestRoundState::Claimable);
}

} // namespace game

namespace client {

class ProgressionQuestScreenTest : public RunningGameTest {
protected:
    /// Starts on a day when the quest is open, for a player who has unlocked it.
    ProgressionQuestScreenTest() {
        UnlockByTurns(200);
        for (int day = 0; day < 7 && !Quest().IsActive(); ++day) ComeBackAfter(std::chrono::hours(24));
        EXPECT_TRUE(Quest().IsActive());
    }
    static ProgressionQuestManager& Quest() { return *ServiceLocator::ProgressionQuest; }
    void Open() {
        CloseOpenDialogs();
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureProgressionQuest, "test");
        RunUntilIdle();
    }
    void SolveLevel() {
        const auto& round = GameState::Player->record.progression_quest_state();
        for (int keystrokes = 0; round.has_sologamestate() && keystrokes < 400; ++keystrokes) {
            for (int i = 0; i < round.sologamestate().cell_states_size(); ++i)
                if (driver.IsShown(fmt::format("Cell_{}/Chosen", i))) {
                    driver.Type(game::CellAt(round.sologamestate(), i).correct_letter());
                    break;
                }
            driver.Wait(platform::Seconds(.02));
        }
        RunUntilIdle();
    }
};

TEST_F(ProgressionQuestScreenTest, LevelsCanBeWonAndLost) {
    Open();
    driver.Back(); // closes the dialog with the rules
    RunUntilIdle();
    Tap("ProgressionQuestView/play");
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    SolveLevel();
    EXPECT_EQ(Quest().GetState().level_index(), 1);
    EXPECT_EQ(Read("ProgressionQuestView/progressText"), "1/5");
    Tap("ProgressionQuestView/play");
    EXPECT_FALSE(Quest().GetState().sologamestate().is_complete()) << "the next level has another puzzle";
    PressBack(); // opens a confirmation dialog, which the next "back" declines
    PressBack();
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    EXPECT_FALSE(Quest().GetState().player_lost());
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    EXPECT_TRUE(Quest().GetState().player_lost());
    GiveCoins(100);
    const int coinsBefore = CoinsHeld();
    PressBack(); // closes the offer without a decision
    Open();
    EXPECT_EQ(Read("ProgressionQuestOfferDialog/resume/price"), "3");
    TapWithoutCoins("ProgressionQuestOfferDialog/resume");
    Tap("ProgressionQuestOfferDialog/resume");
    EXPECT_EQ(CoinsHeld(), coinsBefore - 3);
    EXPECT_EQ(Quest().GetState().level_index(), 2);

    Tap("ProgressionQuestView/play");
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    Tap("ProgressionQuestOfferDialog/giveUp");
    EXPECT_EQ(game::GetRoundState(*GameState::Player, GameTime::Now()), game::QuestRoundState::RoundOver);
    Open();
    Tap("ProgressionQuestOfferDialog/watch"); // watches a video to skip the cooldown
    EXPECT_TRUE(driver.IsShown("ProgressionQuestView/play"));
    EXPECT_EQ(CoinsHeld(), coinsBefore - 3);
}

TEST_F(ProgressionQuestScreenTest, ClosingTheAnnouncementOpensTheQuest) {
    CloseOpenDialogs();
    (*GameState::Player->record.mutable_flags())["ProgressionQuestNewFeatureDialog_Seen"] = 0;
    WrapErrors(AnnounceQuest());
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("ProgressionQuestView"));
    PressBack();
    EXPECT_TRUE(driver.IsShown("ProgressionQuestView"));
    EXPECT_FALSE(IsQuestUnannounced());
}

TEST_F(ProgressionQuestScreenTest, ALostRoundCanBeResumedAfterTheContentLosesLevels) {
    Open();
    driver.Back();
    RunUntilIdle();
    PressBack();
    auto& round = *GameState::Player->record.mutable_progression_quest_state();
    round.set_level_index(6);
    round.set_last_completed_level(6);
    round.set_player_lost(true);
    const int price = game::GetReviveCost(Quest().GetConfig(), 6);
    EXPECT_GT(price, game::GetReviveCost(Quest().GetConfig(), 0)) << "a revival costs more near the prize";
    GiveCoins(price - CoinsHeld());
    Open();
    Tap("ProgressionQuestOfferDialog/resume");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_TRUE(driver.IsShown("ProgressionQuestView/claim"));
}

TEST_F(ProgressionQuestScreenTest, AnInterruptedPuzzleKeepsItsLetters) {
    const auto enteredLetters = [] {
        const auto& board = Quest().GetState().sologamestate();
        std::string entered;
        for (int i = 0; i < board.cell_states_size(); ++i) entered += game::CellAt(board, i).entered_letter();
        return entered;
    };
    Open();
    driver.Back();
    RunUntilIdle();
    Tap("ProgressionQuestView/play");
    driver.Type("QZ");
    RunUntilIdle();
    const std::string level = Quest().GetState().sologamestate().level_template_id();
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    Open();
    Tap("ProgressionQuestView/play");
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    EXPECT_EQ(Quest().GetState().sologamestate().level_template_id(), level);
    EXPECT_EQ(enteredLetters().size(), 2u);
    Tap("PowerUpBar/SoloRevealHint");
    EXPECT_GT(enteredLetters().size(), 2u) << "power-ups work in the quest";
}

TEST_F(ProgressionQuestScreenTest, ALevelMayBeAWordlyBoard) {
    Open();
    driver.Back();
    RunUntilIdle();
    // Selects the configuration whose levels are Wordly boards. It is for players who have not unlocked solo puzzles.
    GameState::Player->record.mutable_progression_quest_state()->set_config_index(1);
    Tap("ProgressionQuestView/play");
    PressBack(); // closes the dialog with the rules
    const int board = ServiceLocator::WordlyManager->BoardOf(game::KnownETs::ProgressionQuestWorldyGameBoardLoc);
    driver.Type(GameState::Player->record.wordly_board_states().at(board).board_word_states().at(0).word());
    driver.Tap("EnterKey");
    RunUntilIdle();
    EXPECT_EQ(Read("ProgressionQuestView/progressText"), "1/5");
}

TEST_F(ProgressionQuestScreenTest, AnExpiredRoundCannotBeResumed) {
    // Only developer builds let the test move the clock.
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
    Open();
    driver.Back();
    RunUntilIdle();
    Tap("ProgressionQuestView/play");
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    GiveCoins(100);
    const int coinsBefore = CoinsHeld();
    driver.Wait(platform::Seconds(.4)); // waits, since the dialog ignores taps just after opening
    ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + std::chrono::hours(25));
    Tap("ProgressionQuestOfferDialog/resume");
    EXPECT_EQ(CoinsHeld(), coinsBefore);
    EXPECT_FALSE(driver.IsShown("ProgressionQuestOfferDialog"));
}

TEST_F(ProgressionQuestScreenTest, AnUnclaimedShareIsGrantedAfterTheQuestCloses) {
    Open();
    driver.Back();
    RunUntilIdle();
    for (int i = 0; i < 5; ++i) WrapErrors(Quest().HandleLevelResult(true));
    const int coinsBefore = CoinsHeld(), share = game::GetQuestReward(Quest().GetConfig(), Quest().GetState());
    ComeBackAfter(std::chrono::hours(24 * 4));
    CloseOpenDialogs();
    EXPECT_EQ(CoinsHeld(), coinsBefore + share);
    EXPECT_FALSE(Quest().IsActive());
}

TEST_F(ProgressionQuestScreenTest, TheShareIsClaimedAtTheTop) {
    Open();
    driver.Back();
    RunUntilIdle();
    for (int i = 0; i < 5; ++i) WrapErrors(Quest().HandleLevelResult(true));
    CloseOpenDialogs();
    const int coinsBefore = CoinsHeld(), share = game::GetQuestReward(Quest().GetConfig(), Quest().GetState());
    TapCard("UI/ProgressionQuest/ProgressionQuestCarouselItem", "claimQuest");
    Tap("ProgressionQuestView/claim");
    EXPECT_EQ(CoinsHeld(), coinsBefore + share);
    Tap("ProgressionQuestRewardDialog/collect");
    EXPECT_FALSE(driver.IsShown("ProgressionQuestView"));
    GiveCoins(5 - CoinsHeld());
    Open();
    Tap("ProgressionQuestOfferDialog/pay"); // pays coins to skip the cooldown
    EXPECT_TRUE(driver.IsShown("ProgressionQuestView/play"));
    EXPECT_EQ(CoinsHeld(), 0);
}

} // namespace client
