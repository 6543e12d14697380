#include "content/ContentDates.h"
#include "game/GameTest.h"
#include "modes/solo/board/SoloGridGame.h"
#include "modes/solo/board/SoloPowerups.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/rules/SoloTime.h"
#include "modes/solo/SoloInterstitials.h"
#include "modes/solo/SoloModeManager.h"
#include "modes/solo/SoloStreak.h"
#include "platform/core/Dates.h"
#include "simulation/VideoReward.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "state/Rewards.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::SoloBoard;
using platform::Seconds;

class SoloScreenTest : public RunningGameTest {
protected:
    SoloScreenTest() {
        UnlockByTurns(38); // unlocks solo puzzles
    }
    static int Owned(int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); }
    static int Today() { return game::LocalDayNumber(GameTime::Now()); }
    static const SoloBoard& Board() { return *SoloModeManager::GetGameStateForDay(Today()); }
    void Play() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
        RunUntilIdle();
        ASSERT_TRUE(driver.IsShown("SoloGameScreen"));
    }
    /// Types correct letters at the cursor until only `gapsToLeave` cells are empty.
    void Solve(int gapsToLeave = 0) {
        while (Board().num_fillable_cells() - Board().cells_filled() > gapsToLeave) {
            const auto* cursor = Cursor();
            ASSERT_TRUE(cursor);
            driver.Type(cursor->correct_letter());
            driver.Wait(Seconds(.02));
        }
    }
    /// Returns the selected cell.
    const game::SoloCell* Cursor(const SoloBoard& board = Board()) const {
        for (int i = 0; i < board.cell_states_size(); ++i)
            if (driver.IsShown(fmt::format("Cell_{}/Chosen", i))) return &game::CellAt(board, i);
        return nullptr;
    }
    /// Counts the letters visible on the board.
    int VisibleLetterCount() const {
        return int(std::ranges::count_if(driver.Find("GameGrid")->GetAllBelow<platform::Text>(), [](const auto* text) {
            return text->node->Name() == "EnteredLetter" && text->node->IsActiveInTree() && !text->GetText().empty();
        }));
    }
    static void LetStreakLapse() {
        auto& solo = *GameState::Player->record.mutable_solo_game_state();
        game::OpenSoloMonth(solo, Today());
        solo.mutable_meta_state()->set_current_streak(4);
        solo.mutable_meta_state()->set_last_played_day_in_streak(Today() - 3);
        *solo.mutable_meta_state()->mutable_streak_expires_after() =
            game::FromDateTime(GameTime::NowToday() - std::chrono::days(1), game::DateType_Local);
    }
    static const game::SoloJourneyLocalState& Journey() { return GameState::Player->record.solo_journey_state(); }
    /// Plays a solo journey. If `endsDuringPlay` is true, the journey's time is over before its first level is solved.
    void PlayJourney(bool endsDuringPlay = false) {
        UnlockByTurns(125);
        SoloJourneyEvent event{.uniqueId = 7, .startsOn = GameTime::Now() - std::chrono::hours(1)};
        event.endsOn = event.startsOn + std::chrono::days(5);
        event.config.configs.push_back(
            {.levelCounts = {{100, endsDuringPlay ? 3 : 1}}, .boardDifficulties = {{100, "Easy"}}});
        game::Grant prize;
        prize.set_grant_type(game::ResourceGrant);
        prize.set_grant_subject_id(game::KnownETs::Coins);
        prize.set_grant_amount(50);
        event.rewards = {prize};
        ServiceLocator::SoloJourney->SetEvents({event});

        // The dialogs expected on successive visits; "" stands for no dialog.
        for (const char* dialog : {"SoloJourneyNewFeatureDialog", "", "SoloJourneyReminderDialog", ""}) {
            WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::SoloJourney)(HomeArrival::Return));
            RunUntilIdle();
            EXPECT_EQ(ServiceLocator::UI->IsDialogOpen(), *dialog != 0) << "each dialog opens once";
            if (*dialog) {
                EXPECT_TRUE(driver.IsShown(dialog));
                PressBack();
            } else {
                platform::MainLoop::Get().AdvanceSuspended(Seconds(std::chrono::hours(4)));
                RunUntilIdle();
            }
        }
        const std::string deed = GameState::Player->record.last_deed();
        endsDuringPlay ? TapCard("UI/SoloJourney/SoloJourneyEventView", "card/play")
                       : TapCard("UI/Carousel/SoloJourneyCarouselItem");
        driver.Back(); // closes the dialog with the rules
        RunUntilIdle();
        GameState::Player->record.clear_solo_journey_state();
        ServiceLocator::SoloJourney->SetEvents({event});
        // Generates the levels while the journey's page is already open.
        EXPECT_FALSE(ServiceLocator::SoloJourney->GetLevels().empty());
        RunUntilIdle();
        EXPECT_EQ(GameState::Player->record.last_deed(), deed) << "opening the page is not recorded as an action";
        for (const int filledCells : {0, 1}) {
            Tap("SoloJourneyView/play");
            // Closes the offer to keep the daily streak, which must not prevent the journey's level.
            if (driver.IsShown("KeepStreakDialog")) Tap("KeepStreakDialog/CloseButton");
            EXPECT_EQ(Journey().game_state().cells_filled(), filledCells) << "the board keeps the entered letters";
            if (filledCells) break;
            driver.Type(Cursor(Journey().game_state())->correct_letter());
            PressBack();
        }
        event.endsOn = endsDuringPlay ? GameTime::Now() : event.endsOn;
        ServiceLocator::SoloJourney->SetEvents({event});
        const auto& journey = Journey();
        Tap("PowerUpBar/SoloRevealHint");
        EXPECT_GT(journey.game_state().cells_filled(), 1) << "power-ups work in the journey";
        EXPECT_EQ(VisibleLetterCount(), journey.game_state().cells_filled()) << "all revealed letters are shown";
        for (int typed = 0; journey.has_game_state() && typed < 200; ++typed) {
            if (const auto* cursor = Cursor(journey.game_state())) driver.Type(cursor->correct_letter());
            driver.Wait(Seconds(.02));
        }
        RunUntilIdle();
        EXPECT_EQ(journey.progress(), 1);
    }
};

TEST_F(SoloScreenTest, AChestReachedOnTheMonthsLastDayComesWithTheNextRewards) {
    auto& month = *GameState::Player->record.mutable_solo_game_state()->mutable_meta_state();
    *month.mutable_current_month() = game::FromDateTime(GameTime::NowLocal(), game::DateType_Local);
    month.set_current_month_stars(12);
    EXPECT_FALSE(SoloModeManager::HasChestsOfPastMonth())
        << "chests of the current month are claimed on the calendar page";
    *month.mutable_current_month() =
        game::FromDateTime(GameTime::NowLocal() - std::chrono::days(40), game::DateType_Local);
    ASSERT_TRUE(SoloModeManager::HasChestsOfPastMonth());
    CloseOpenDialogs();
    game::GrantList gift;
    *gift.Add() = Reward(game::ResourceGrant, game::KnownETs::Coins, 1);
    WrapErrors(Enqueue(game::CreateAddPendingRewardCommand(gift, "varav_xpromo", 0)));
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_TRUE(month.is_rewarded_first_chest());
    EXPECT_FALSE(SoloModeManager::HasChestsOfPastMonth());

    CloseOpenDialogs();
    month.set_is_rewarded_first_chest(false);
    month.set_prev_seen_stars(0);
    const int before = CoinsHeld();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 5) << "the chest is paid before the new month begins";
}

TEST_F(SoloScreenTest, AdsKeepTheirIntervalWhileABoardIsPlayed) {
    const game::TestHook intervalHook(game::FeatureHooks::InterstitialInterval, [] { return 45; });
    GameState::Player->record.set_turns_completed(30); // enough turns to see ads
    Play();
    driver.Wait(Seconds(110)); // less than the idle time after which a dialog offers letters
    EXPECT_EQ(platform::Devices::Get().bridge.CallsOf("AdNetwork.Show").size(), 2u);
    EXPECT_FALSE(SoloInterstitials::ShouldEndGameITT()) << "no second ad right after the last one";
    engine->Step(std::chrono::minutes(15));
    EXPECT_TRUE(SoloInterstitials::ShouldEndGameITT());
}

TEST_F(SoloScreenTest, PowerupOfferedForAVideoCostsNothingElse) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    const auto owned = [] {
        const auto& wallet = GameState::Player->record.wallet();
        return std::map<int, int>(wallet.begin(), wallet.end());
    };
    // This offer must cost only a video, even for a player who has spent money.
    GameState::Player->record.set_lifetime_spend_cents(500);
    game::SetResourceValue(*GameState::Player, game::KnownETs::SoloPowerupRevealLetters5, 0, GameTime::Now(),
                           game::GrantContextType::Admin);
    Play();
    Solve(3);
    const auto before = owned();
    driver.Wait(Seconds(111));
    Tap("SoloGamePromptPowerupDialog/accept");
    EXPECT_EQ(owned(), before);
    EXPECT_TRUE(driver.IsShown("SoloGameOverDialog")) << "the last letters complete the board";
}

TEST_F(SoloScreenTest, OnlyPowerupsThatAreAffordableTogetherCanBeChosen) {
    using namespace game::KnownETs;
    for (const int help : {SoloPowerupRevealHint, SoloPowerupRevealLetters5})
        game::SetResourceValue(*GameState::Player, help, 0, GameTime::Now(), game::GrantContextType::Admin);
    GiveCoins(8 - CoinsHeld()); // enough for each of the two power-ups, but not for both
    static int shopVisits;
    shopVisits = 0;
    const game::TestHook shop(game::FeatureHooks::OpenSoloShop,
                              [](game::ShoppingContext) -> game::FeatureHooks::Shopping {
                                  ++shopVisits;
                                  co_return game::ShopPurchaseResult();
                              });
    TapCard("UI/Solo/SoloEventsCard", "card/month");
    Tap(fmt::format("Day_{}", Today()));
    for (const char* help : {"PowerupUpsellViews[0]", "PowerupUpsellViews[1]"})
        Tap(std::string("SoloGamePowerupUpsellDialog/") + help);
    EXPECT_EQ(shopVisits, 1);
    Tap("SoloGamePowerupUpsellDialog/play");
    EXPECT_EQ(shopVisits, 1) << "the shop does not open when the board begins";
    EXPECT_EQ(Board().powerups_used_size(), 1);
}

TEST_F(SoloScreenTest, ABoardContinuesAfterAVisitToAnotherScreen) {
    TapCard("UI/Solo/SoloEventsCard", "card/month");
    Tap(fmt::format("Day_{}", Today()));
    Tap("SoloGamePowerupUpsellDialog/play");
    ServiceLocator::UI->ActiveScene()->ShowScreen("AccountCreationFlow");
    RunUntilIdle();
    ASSERT_FALSE(driver.IsShown("SoloGameScreen"));
    PressBack();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "power-ups are offered only before the board begins";
    Tap("PowerUpBar/SoloRevealHint");
    EXPECT_GT(Board().cells_filled(), 0);
}

TEST_F(SoloScreenTest, PowerupsOnAFullBoardAreChargedOnlyIfTheyHelp) {
    using namespace game::KnownETs;
    Play();
    Solve(1);
    const int marks = Owned(SoloPowerupRevealWrong), hints = Owned(SoloPowerupRevealHint);
    driver.Type(Cursor()->correct_letter() == "Q" ? "z" : "q");
    RunUntilIdle();
    Tap("SoloGamePromptPowerupDialog/accept"); // accepts the offer to mark the mistakes
    EXPECT_EQ(Owned(SoloPowerupRevealWrong), marks - 1);
    auto& grid = *driver.Find("GameGrid")->Get<SoloGridGame>();
    EXPECT_EQ(std::ranges::count(grid.node->GetAllBelow<StateSwitch>(), "wrong", &StateSwitch::State), 1);
    const int lastCell = game::CellsOf(Board(), Board().hints(grid.SelectedHint())).back();
    Tap(fmt::format("Cell_{}", lastCell));
    driver.Type(game::CellAt(Board(), lastCell).entered_letter());
    EXPECT_TRUE(Cursor()) << "after the last letter, the cursor moves to another word";
    while (!Board().hints(grid.SelectedHint()).is_solved()) grid.OnClueRight();
    Tap("PowerUpBar/SoloRevealHint");
    EXPECT_EQ(Owned(SoloPowerupRevealHint), hints) << "no power-up is spent on a solved word";
    while (Board().hints(grid.SelectedHint()).is_solved()) grid.OnClueRight();
    game::SetResourceValue(*GameState::Player, SoloPowerupRevealHint, 0, GameTime::Now(),
                           game::GrantContextType::Admin);
    GiveCoins(SoloPowerupPrice(SoloPowerupRevealHint)->Amount - 1 - CoinsHeld());
    Tap("PowerUpBar/SoloRevealHint");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a dialog offers the missing coins";
    CloseOpenDialogs();
    GiveCoins(1);
    Tap("PowerUpBar/SoloRevealHint");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_TRUE(Board().is_complete());
}

/// The interval to the first ad must begin only after the player has closed the instructions.
TEST_F(SoloScreenTest, FirstAdComesOnlyAfterAnIntervalOfPlay) {
    const game::TestHook intervalHook(game::FeatureHooks::InterstitialInterval, [] { return 30; });
    const game::TestHook tutorialHook(game::FeatureHooks::RunTutorial,
                                      [](game::UxScriptContext) -> platform::Task<bool> {
                                          co_await platform::Wait(std::chrono::seconds(50));
                                          co_return true;
                                      });
    GameState::Player->record.set_turns_completed(30);
    Play();
    for (int second = 0; second < 20; ++second, driver.Wait(Seconds(1)))
        ASSERT_FALSE(driver.IsShown("InterstitialSlider")) << second;
    driver.Wait(Seconds(8));
    EXPECT_TRUE(driver.IsShown("InterstitialSlider"));
    const game::TestHook ad(game::FeatureHooks::ShowInterstitial, [](std::string) -> platform::Task<bool> {
        co_await platform::Wait(std::chrono::minutes(1));
        co_return true;
    });
    driver.Wait(Seconds(5));
    engine->Step(Seconds(50));
    EXPECT_LT(game::SoloPlayTime(Board(), GameTime::Now()), std::chrono::seconds(50))
        << "ads do not count as play time";
}

TEST_F(SoloScreenTest, ABoardIsPlayedFromHomeToItsStars) {
    Play();
    EXPECT_NE(Read("GameGrid/SimpleHintLabel"), "");
    auto& grid = *driver.Find("GameGrid")->Get<SoloGridGame>();
    auto& boards = *GameState::Player->record.mutable_solo_game_state()->mutable_day_states();
    boards.at(Today()).mutable_hints(0)->set_icon("icon_cat"); // this clue is a picture instead of a word
    std::set<std::string> clues;
    for (int clue = 0; clue < Board().hints_size(); ++clue) {
        grid.OnClueRight();
        const std::string& picture = Board().hints(grid.SelectedHint()).icon();
        EXPECT_EQ(driver.IsShown("ClueIcon"), !picture.empty());
        clues.insert(Read("ClueText") + picture);
    }
    EXPECT_EQ(clues.size(), Board().hints_size()) << "the arrow selects each clue once";
    const auto firstTemplateId = Board().level_template_id();
    driver.Type("Q");
    EXPECT_EQ(VisibleLetterCount(), 1);
    Tap("DeleteKey");
    EXPECT_EQ(Board().cells_filled(), 0);
    Solve(3);
    EXPECT_FALSE(Board().is_complete());
    engine->Step(Seconds(10)); // the player does nothing for ten seconds
    PressBack();
    Tap("SoloGamePromptPowerupDialog/CloseButton"); // declines the offer of free letters
    EXPECT_TRUE(GameState::Player->record.solo_game_state().has_last_free_letters_rv_prompt())
        << "the offer is recorded, so that it appears only once";
    EXPECT_FALSE(driver.IsShown("SoloGameScreen"));
    Tap("SoloMetaView/play");
    EXPECT_EQ(GameState::Player->record.solo_game_state().total_solo_matches_started(), 1)
        << "the same match continues";
    PressBack();
    engine->Pause();
    Start(); // restarts the game

    Play();
    EXPECT_EQ(Board().level_template_id(), firstTemplateId);
    EXPECT_EQ(VisibleLetterCount(), Board().cells_filled()) << "the entered letters are shown";
    Tap("help"); // the play time must not include reading the instructions
    engine->Step(Seconds(80));
    PressBack();
    ComeBackAfter(Seconds(80)); // the play time must not include time outside the game
    static int leagueActions;
    leagueActions = 0;
    const game::TestHook league(game::FeatureHooks::LogLeagueAction,
                                [](const std::string&, int count) { leagueActions += count; });
    Solve();
    RunUntilIdle();
    EXPECT_EQ(leagueActions, 1) << "the board counts for the league";
    EXPECT_TRUE(Board().is_complete());
    EXPECT_EQ(Board().stars_earned(), 3);
    EXPECT_LT(Board().time_played_ms(), 60'000);
    EXPECT_TRUE(driver.IsShown("SoloGameOverDialog"));
    GameState::Player->record.set_turns_completed(30); // enough turns to see ads
    static std::vector<bool> wasDialogOpen;
    wasDialogOpen.clear();
    const game::TestHook ads(game::FeatureHooks::ShowInterstitial, [](std::string) -> platform::Task<bool> {
        wasDialogOpen.push_back(ServiceLocator::UI->IsDialogOpen());
        co_return false;
    });
    driver.Tap("continue");
    RunUntilIdle();
    EXPECT_EQ(wasDialogOpen, (std::vector{false, false})) << "ads wait until the result is closed";
    EXPECT_FALSE(driver.IsShown("SoloGameScreen"));
    EXPECT_TRUE(driver.IsShown("SoloMetaView"));
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("PlayButton")); // the home screen is open, not the board
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("SoloMetaView")) << "the completed board leads to the calendar";
}

TEST_F(SoloScreenTest, ABoardThatWasBegunBeforeMidnightIsFinishedFirst) {
    const int lastMonth =
        Today() - int(unsigned(std::chrono::year_month_day(platform::DayOf(GameTime::NowLocal())).day()));
    auto& month = *GameState::Player->record.mutable_solo_game_state()->mutable_meta_state();
    month.set_last_played_day_in_streak(Today() - 2);
    const struct {
        const char* name;
        int day, begunDaysAgo, streak;
        bool comesFirst;
        int streakEndedDaysAgo = 0;
    } cases[] = {{"unfinished board that keeps the streak", Today() - 1, 1, 4, true},
                 {"streak already ended", Today() - 1, 1, 4, false, 1},
                 {"no streak", Today() - 1, 1, 0, false},
                 {"board of an older day", Today() - 2, 1, 4, false},
                 {"last month's board, begun yesterday", lastMonth, 1, 0, true},
                 {"last month's board, begun two days ago", lastMonth, 2, 0, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        month.set_current_streak(c.streak);
        *month.mutable_streak_expires_after() =
            game::FromDateTime(GameTime::NowToday() - std::chrono::days(c.streakEndedDaysAgo), game::DateType_Local);
        auto& boards = *GameState::Player->record.mutable_solo_game_state()->mutable_day_states();
        boards.clear();
        boards[c.day].set_day_index(c.day);
        *boards[c.day].mutable_calendar_date() = game::ToTimestamp(GameTime::Now() - std::chrono::days(c.begunDaysAgo));
        EXPECT_EQ(ServiceLocator::SoloModeManager->GetPlayableFreeDayIndex(), c.comesFirst ? c.day : Today());
    }
}

TEST_F(SoloScreenTest, HowToPlayShowsLeaguePointsOnlyForDailyBoards) {
    const game::TestHook points(game::FeatureHooks::GetLeaguePointsForAction,
                                [](const std::string& action, int) { return action == "solo_mode_Hard_3" ? 15 : 2; });
    for (const auto board : {game::SoloBoard::Normal, game::SoloBoard::SoloJourney}) {
        WrapErrors(SoloGameHowToPlayDialog::Display(board));
        RunUntilIdle();
        std::multiset<std::string> shown;
        for (const platform::Text* text : driver.Find("SoloGameHowToPlayDialog")->GetAllBelow<platform::Text>())
            if (text->node->Name() == "amount" && text->node->IsActiveInTree()) shown.insert(text->GetText());
        EXPECT_EQ(shown.size(), board == game::SoloBoard::Normal ? 9 : 0);
        EXPECT_EQ(shown.count("x15"), board == game::SoloBoard::Normal ? 1 : 0);
        driver.Back();
        RunUntilIdle();
    }
}

TEST_F(SoloScreenTest, ClosingTheStreakOfferLeavesTheStreakUndecided) {
    LetStreakLapse();
    Play();
    Tap("KeepStreakDialog/CloseButton");
    EXPECT_FALSE(driver.IsShown("SoloGameScreen")) << "no board starts, since solving it would end the streak";
    EXPECT_EQ(game::SoloStreakToKeep(GameState::Player->record, GameTime::Now()), 4);
    GiveCoins(15 - CoinsHeld());
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
    RunUntilIdle();
    Tap("KeepStreakDialog/keep");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    LetStreakLapse();
    WrapErrors(OfferSoloStreak());
    RunUntilIdle();
    Tap("KeepStreakDialog/decline");
    EXPECT_EQ(game::SoloStreakToKeep(GameState::Player->record, GameTime::Now()), 0)
        << "a declined offer is not repeated";
}

TEST_F(SoloScreenTest, ABoardBegunInTimeKeepsTheStreakForFree) {
    Play();
    auto& month = *GameState::Player->record.mutable_solo_game_state()->mutable_meta_state();
    month.set_current_streak(4);
    month.set_last_played_day_in_streak(Today() - 1);
    *month.mutable_streak_expires_after() =
        game::FromDateTime(GameTime::NowToday() + std::chrono::days(1), game::DateType_Local);
    ComeBackAfter(UntilMidnight());
    CloseOpenDialogs();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    EXPECT_FALSE(driver.IsShown("KeepStreakDialog"));
}

TEST_F(SoloScreenTest, ASolvedBoardCountsBeforeItsLastLettersHaveLanded) {
    static int leagueActions, dailyGoalsScored;
    leagueActions = dailyGoalsScored = 0;
    const game::TestHook achievements(
        game::FeatureHooks::ScoreAchievements,
        [](game::AchievementScoreActionType action,
           std::vector<game::ActionProperty> values) -> platform::Task<game::Scored> {
            const auto isTodays = std::ranges::find(values, game::IsTodaysChallenge, &game::ActionProperty::type);
            dailyGoalsScored += action == game::CompleteSoloGame && std::get<int>(isTodays->value);
            co_return game::Scored();
        });
    const game::TestHook league(game::FeatureHooks::LogLeagueAction, [](const std::string& action, int count) {
        EXPECT_TRUE(action.ends_with("_3")) << "three stars";
        EXPECT_TRUE(Board().is_complete());
        leagueActions += count;
    });
    Play();
    Solve(3);
    EXPECT_EQ(leagueActions, 0);
    // Types a wrong letter, which the power-up must also correct.
    driver.Type(Cursor()->correct_letter() == "Q" ? "z" : "q");
    const int owned = Owned(game::KnownETs::SoloPowerupRevealLetters5);
    driver.Tap("PowerUpBar/SoloRevealLetters");
    EXPECT_EQ(Owned(game::KnownETs::SoloPowerupRevealLetters5), owned - 1);
    for (int frame = 0; frame < 10; ++frame) engine->Step();
    driver.Type("q"); // must be ignored, since the board is already solved
    EXPECT_TRUE(Board().is_complete());
    EXPECT_FALSE(driver.IsShown("SoloGameOverDialog"));
    EXPECT_EQ(leagueActions, 1);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("PanicPopup"));
    EXPECT_TRUE(driver.IsShown("SoloGameOverDialog"));
    EXPECT_EQ(leagueActions, 1);
    EXPECT_EQ(dailyGoalsScored, 1);
}

TEST_F(SoloScreenTest, ReplayIsChargedOnceAndOnlyIfABoardWasCreated) {
    Play();
    Solve();
    GameState::Player->record.mutable_solo_game_state()->mutable_day_states()->at(Today()).set_stars_earned(2);
    const auto firstTemplateId = Board().level_template_id();
    RunUntilIdle();
    driver.Tap("continue");
    RunUntilIdle();
    GiveCoins(10 - CoinsHeld());
    const auto levels = std::exchange(ServiceLocator::LevelTemplates, nullptr);
    const auto tapToday = [&] { driver.Tap(fmt::format("Day_{}", Today())); };
    tapToday();
    RunUntilIdle();
    driver.Tap("pay");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 10); // must not charge anything, since no board was created
    driver.Tap("AlertDialog/ButtonText");
    RunUntilIdle();
    ServiceLocator::LevelTemplates = levels;
    GiveCoins(-CoinsHeld());
    game::SetResourceValue(*GameState::Player, game::KnownETs::SoloPowerupRevealHint, 0, GameTime::Now(),
                           game::GrantContextType::Admin);
    const game::TestHook shop(game::FeatureHooks::OpenShop, [](game::ShoppingContext) -> game::FeatureHooks::Shopping {
        GiveCoins(10);
        co_return game::ShopPurchaseResult();
    });
    Tap("pay");
    EXPECT_EQ(CoinsHeld(), 0) << "coins bought in the shop pay for the attempt";
    Tap("SoloGamePowerupUpsellDialog/PowerupUpsellViews[0]");
    EXPECT_EQ(CoinsHeld(), 10) << "the power-up costs more than the player has";
    Tap("SoloGamePowerupUpsellDialog/CloseButton");
    EXPECT_FALSE(driver.IsShown("SoloGameScreen")) << "closing the dialog starts no board";
    tapToday();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("SoloGameScreen"));
    EXPECT_TRUE(Board().powerups_used().empty()) << "no power-up was chosen";
    EXPECT_FALSE(Board().is_complete());
    EXPECT_NE(Board().level_template_id(), firstTemplateId);
}

TEST_F(SoloScreenTest, ReplayForAVideoCostsNoCoins) {
    Play();
    Solve();
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    solo.mutable_day_states()->at(Today()).set_stars_earned(2);
    // Two attempts are used, so only the third and last is left.
    solo.mutable_meta_state()->mutable_attempts_per_day()->at(Today()) = 2;
    RunUntilIdle();
    Tap("continue");
    GiveCoins(1 - CoinsHeld());
    for (const auto& [help, count] :
         {std::pair(game::KnownETs::SoloPowerupRevealHint, 1), {game::KnownETs::SoloPowerupRevealLetters5, 0}})
        game::SetResourceValue(*GameState::Player, help, count, GameTime::Now(), game::GrantContextType::Admin);
    Tap(fmt::format("Day_{}", Today()));
    Tap("SoloGameMetaReplayDialog/watch");
    // Selects two power-ups: the first is paid from stock, the second with a video.
    for (const char* help : {"PowerupUpsellViews[0]", "PowerupUpsellViews[1]"})
        Tap(std::string("SoloGamePowerupUpsellDialog/") + help);
    Tap("SoloGamePowerupUpsellDialog/play");
    EXPECT_EQ(Board().powerups_used_size(), 2);
    EXPECT_EQ(VisibleLetterCount(), Board().cells_filled()) << "the letters revealed by power-ups are shown";
    EXPECT_EQ(Owned(game::KnownETs::SoloPowerupRevealHint), 0);
    EXPECT_EQ(CoinsHeld(), 1);
    WrapErrors(SoloGameMetaReplayDialog::Display(Today()));
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("SoloGameMetaReplayDialog/watch")) << "there is no fourth attempt";
}

TEST_F(SoloScreenTest, NoDayIsSoldAfterItsMonth) {
    for (const bool isLastOfMonth : {false, true}) {
        if (isLastOfMonth) ComeBackAfter(std::chrono::days(6)); // continues on 31 December
        CloseOpenDialogs();
        ServiceLocator::UI->ActiveScene()->ShowScreen("SoloMetaView");
        RunUntilIdle();
        Tap(fmt::format("Day_{}", Today() - 1));
        ASSERT_TRUE(driver.IsShown("SoloGameMetaReplayDialog"));
        platform::MainLoop::Get().AdvanceSuspended(UntilMidnight());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("SoloGameMetaReplayDialog"), !isLastOfMonth);
    }
}

TEST_F(SoloScreenTest, MonthViewGrantsChestsAndChargesForPastDays) {
    Play();
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    solo.mutable_day_states()->at(Today()).set_is_complete(true);
    solo.mutable_meta_state()->set_current_month_stars(10);
    PressBack();
    const int before = CoinsHeld();
    Tap("SoloMetaView/monthBar");
    EXPECT_EQ(CoinsHeld(), before + 5);
    Tap("take");

    static int offered;
    const game::TestHook noVideoHook(game::FeatureHooks::WatchRewardedVideo, [](game::RewardedVideoOffer offer) {
        offered = offer.Reward.at(0).solo_game_play().day_index();
        return GiveNoVideo(std::move(offer));
    });
    Tap("catchUp");
    EXPECT_EQ(offered, Today() - 1);
    EXPECT_TRUE(driver.IsShown("SoloMetaView")) << "no board starts without a video";
    {
        const game::TestHook noVideoHook(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
        Tap("catchUp");
        EXPECT_TRUE(driver.IsShown("SoloGameMetaReplayDialog/pay"));
        PressBack();
    }
    // Uses up all attempts for today, which must not affect other days.
    (*solo.mutable_meta_state()->mutable_attempts_per_day())[Today()] = 3;
    Tap(fmt::format("Day_{}", Today() - 1));
    GiveCoins(10 - CoinsHeld());
    Tap("SoloGameMetaReplayDialog/pay");
    EXPECT_EQ(CoinsHeld(), 0);
    ASSERT_TRUE(SoloModeManager::GetGameStateForDay(Today() - 1)) << "the chosen day has a board";
    Tap("SoloGamePowerupUpsellDialog/play");
    EXPECT_TRUE(SoloModeManager::GetGameStateForDay(Today() - 1)->powerups_used().empty()) << "no power-up was chosen";
    PressBack(); // leaves the board unfinished
    Tap(fmt::format("Day_{}", Today() - 1));
    EXPECT_TRUE(driver.IsShown("SoloGameScreen")) << "the paid attempt can be continued";

    const std::chrono::year_month_day date(platform::DayOf(GameTime::NowLocal()));
    for (int daysAgo = 0; daysAgo < int(unsigned(date.day())); ++daysAgo)
        (*solo.mutable_day_states())[Today() - daysAgo].set_is_complete(true);
    PressBack();
    EXPECT_TRUE(driver.IsShown("SoloMetaView"));
    EXPECT_FALSE(driver.IsShown("catchUp"))
        << "boards of last month are not offered, since they would replace the current month";
}

TEST_F(SoloScreenTest, AJourneyIsPlayedToItsPrize) {
    LetStreakLapse();
    const int coinsBefore = CoinsHeld();
    PlayJourney();
    driver.Tap("SoloJourneyClaimBtn");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 50);
    EXPECT_TRUE(Journey().rewards_claimed());
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 50);
}

TEST_F(SoloScreenTest, UnclaimedJourneyPrizeIsGrantedAtTheNextStart) {
    const int coinsBefore = CoinsHeld();
    PlayJourney();
    engine->Pause();
    Start(); // the journey's event is gone after this restart, but the prize must still be granted
    EXPECT_EQ(CoinsHeld(), coinsBefore + 50);
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a dialog shows the reason for the prize";
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 50);
}

TEST_F(SoloScreenTest, AJourneyThatEndsDuringItsPuzzleSaysSo) {
    PlayJourney(true);
    EXPECT_FALSE(driver.IsShown("SoloGameOverDialog/SoloJourneyNextBtn"));
    driver.Tap("SoloGameOverDialog/leaveJourney");
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("SoloGameScreen"));
    EXPECT_FALSE(driver.IsShown("SoloJourneyView"));
}

TEST_F(SoloScreenTest, ALevelOfAJourneyIsSavedWithItsLastLetter) {
    PlayJourney(true);
    Start(); // restarts the game, as if it had been killed
    EXPECT_EQ(Journey().progress(), 1);
}

TEST_F(SoloScreenTest, SchedulesRemindersForSixMornings) {
    std::vector<platform::Time> localTimes;
    const auto scheduleReminders = [&] {
        localTimes.clear();
        ServiceLocator::SoloModeManager->ScheduleLocalNotifs(
            [&](platform::Time at, std::string, std::string) { localTimes.push_back(at + platform::UtcOffset(at)); });
        return localTimes.size();
    };
    EXPECT_EQ(scheduleReminders(), 6);
    for (size_t i = 0; i < localTimes.size(); ++i)
        EXPECT_EQ(localTimes[i], GameTime::NowToday() + std::chrono::days(1 + i) + std::chrono::hours(9));
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    solo.set_total_solo_matches_started(3);
    *solo.mutable_last_played() = game::ToTimestamp(GameTime::Now() - std::chrono::days(7));
    EXPECT_EQ(scheduleReminders(), 0); // no reminders for a player who has not played for a week
}

TEST_F(SoloScreenTest, TapsSelectCellsAndDragsMoveAZoomedBoard) {
    GiveCoins(-CoinsHeld()); // takes all coins, to show that today's board costs nothing
    GameState::Player->record.mutable_solo_game_state()->set_total_solo_matches_started(3);
    TapCard("UI/Solo/SoloEventsCard", "card/month");
    const std::string today = fmt::format("Day_{}", Today());
    EXPECT_EQ(Read(today + "/IndexLabel"),
              fmt::format("{}", unsigned(std::chrono::year_month_day(platform::DayOf(GameTime::NowLocal())).day())));
    Tap(today);
    Tap("SoloGamePowerupUpsellDialog/play");
    EXPECT_EQ(Board().difficulty(), "Easy") << "a larger board is followed by an easy one";
    const auto* first = Cursor();
    {
        const game::TestHook shop(game::FeatureHooks::OpenShop,
                                  [](game::ShoppingContext) -> game::FeatureHooks::Shopping {
                                      GiveCoins(10);
                                      co_return game::ShopPurchaseResult();
                                  });
        Tap("SoloGameScreen/CoinWidget");
        EXPECT_EQ(CoinsHeld(), 10) << "the coin button opens the shop";
    }
    Tap("Clue/right");
    EXPECT_NE(Cursor(), first) << "the cursor moves to the next clue";
    const auto& last = game::CellAt(Board(), game::CellsOf(Board(), *Board().hints().rbegin()).back());
    Tap(fmt::format("Cell_{}", last.index()));
    EXPECT_EQ(Cursor(), &last);
    const auto singleWordCell = std::ranges::find_if(Board().cell_states(), [](const auto& cell) {
        return game::IsLetterCell(cell.second) &&
               std::min(cell.second.hint_id_horizontal(), cell.second.hint_id_vertical()) < 0;
    });
    for (int taps = 0; taps < 2; ++taps) Tap(fmt::format("Cell_{}", singleWordCell->first));
    EXPECT_EQ(Cursor(), &singleWordCell->second) << "the cursor stays, since the cell belongs to one word only";
    Tap("HelpKey");
    const auto* grid = driver.Find("GameGrid");
    const float before = grid->WorldPosition().y;
    driver.Drag("ZoomView", "BackButton");
    EXPECT_NE(grid->WorldPosition().y, before);
}

} // namespace client
