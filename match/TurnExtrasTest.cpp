#include "match/BoardTest.h"

#include "match/powerups/TurnOffers.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/TurnProgress.h"
#include "match/rules/TurnReasons.h"
#include "match/waiting/OnlineOpponent.h"
#include "state/Flags.h"
#include "state/TestHook.h"

namespace client {

/// Tests features that experiments add to a turn.
class TurnExtrasTest : public BoardTest {
protected:
    void EnableExperiments(std::initializer_list<const char*> experiments) {
        for (const char* name : experiments) (*GameState::Player->record.mutable_experiment_overrides())[name] = 1;
    }
    static game::QuibbletGameState MakeTestBoard() {
        return game::test::MakeBoard(4, 4, {{"cart", {0, 0}}, {"ape", {0, 1}, true}, {"pens", {1, 1}}},
                                     game::ComputerPlayerId);
    }
    game::TestHook<decltype(game::FeatureHooks::IsRewardedVideoAvailable)> videoAvailable{
        game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; }};
    game::TestHook<decltype(game::FeatureHooks::WatchRewardedVideo)> watchVideo{
        game::FeatureHooks::WatchRewardedVideo, [](game::RewardedVideoOffer offer) -> Task<game::WatchedVideo> {
            co_return game::WatchedVideo{true, co_await EnqueueTogether(std::move(offer.Reward))};
        }};
};

TEST_F(TurnExtrasTest, TheMultiplierWheelAddsPointsToTheStoredTurn) {
    EnableExperiments({"end_turn_sequence_01", "points_multiplier"});
    auto state = MakeTestBoard();
    state.set_difficulty("Easy");
    WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand({.type = game::LocalMatchType::DuelsJourney,
                                                              .board = std::move(state),
                                                              .id = matchId,
                                                              .difficulty = "Easy",
                                                              .source = "test"})));
    ContinueToNextTurn();
    Open();
    const int placed = PlaceAllLetters();
    ASSERT_GT(placed, 1);
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(1.6)); // the wheel appears, and its arrow moves for a while
    ASSERT_TRUE(driver.IsShown("MultiplierWheelDialog"));
    EXPECT_TRUE(SavedMatch().save_state().history().empty());
    driver.Tap("StopButton");
    driver.Wait(Seconds(.1));
    driver.Tap("VideoButton");
    RunUntilIdle();
    const auto& turn = SavedMatch().save_state().history(0);
    const auto reasons = game::ReasonsOf(turn);
    ASSERT_FALSE(reasons.empty());
    EXPECT_EQ(reasons.back().kind, game::TurnReason::Wheel);
    EXPECT_GT(reasons.back().points, 0);
    EXPECT_EQ(game::FindPlayer(SavedMatch().save_state(), game::test::me)->score(), turn.total_score());
    EXPECT_EQ(TurnOffers::ExtraPoints(10), 0) << "the extra points apply to one turn only";
}

TEST_F(TurnExtrasTest, TheProgressBarGrowsWithTheWordsOfTheTurn) {
    TurnProgressBars::Add(TurnProgressBars::SoloEvent, [](const TurnSummary&) {
        return std::optional(TurnProgress{"Art/Icons/Trophy", "An event", 0, 9, 10});
    });
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, [](const TurnSummary& turn) {
        return std::optional(TurnProgress{"Art/Icons/Star", "Words", 3, 5 + int(turn.Words.size()), 10, {3}, false});
    });
    Begin(game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId));
    ASSERT_EQ(PlaceAllLetters(), 5);
    driver.Tap("SubmitButton");
    std::vector<std::string> shown;
    for (int frame = 0; frame < 1000 && (shown.empty() || driver.IsShown("EventBar")); ++frame) {
        if (driver.IsShown("EventBar"))
            if (const auto text = driver.Find("EventBar/progressBarText")->Get<Text>()->GetText();
                shown.empty() || shown.back() != text)
                shown.push_back(text);
        engine->Step();
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"3/10", "4/10", "7/10"}))
        << "first 1 for the word of three letters, then the remaining 3";
    EXPECT_FALSE(driver.IsShown("EventBar"));
    TurnProgressBars::Add(TurnProgressBars::SoloEvent, {});
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, {});
    driver.Tap("rematchButton");
    ContinueToNextTurn();
    Pass();
    driver.Wait(Seconds(.5));
    EXPECT_FALSE(driver.IsShown("EventBar")) << "a passed turn makes no progress";
}

TEST_F(TurnExtrasTest, TheShopAndVideosPauseTheClock) {
    const game::TestHook shop(game::FeatureHooks::OpenMiniShop,
                              [](game::ShoppingContext) -> game::FeatureHooks::Shopping {
                                  co_await Wait(std::chrono::seconds(20));
                                  co_return game::ShopPurchaseResult();
                              });
    const game::TestHook video(game::FeatureHooks::WatchRewardedVideo,
                               [](game::RewardedVideoOffer) -> Task<game::WatchedVideo> {
                                   co_await Wait(std::chrono::seconds(20));
                                   co_return game::WatchedVideo();
                               });
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    Begin(MakeTestBoard());
    for (const char* button : {"CoinWidget", "CoinsRVButton"}) {
        SCOPED_TRACE(button);
        const float timeLeft = Turn().TimeRemaining;
        driver.Tap(button);
        driver.Wait(Seconds(19));
        EXPECT_NEAR(Turn().TimeRemaining, timeLeft, .5);
        driver.Wait(Seconds(4));
        EXPECT_LT(Turn().TimeRemaining, timeLeft - 2);
    }
}

TEST_F(TurnExtrasTest, AchievementsReceiveTheDetailsOfTheTurn) {
    static std::map<game::AchievementScoreRequirementType, std::vector<std::string>> turnScores, streakScores;
    turnScores.clear(), streakScores.clear();
    const game::TestHook bank(MatchHooks::FillPiggyBank, []() -> Task<bool> { co_return true; });
    const game::TestHook score(
        game::FeatureHooks::ScoreAchievements,
        [](game::AchievementScoreActionType action, std::vector<game::ActionProperty> values) -> Task<game::Scored> {
            for (const auto& scoreValue : values)
                (action == game::SubmitTurn ? turnScores : streakScores)[scoreValue.type].push_back(
                    std::visit([](auto value) { return fmt::to_string(value); }, scoreValue.value));
            co_return game::Scored();
        });
    const game::TestHook season(game::FeatureHooks::GetActiveSeasonalAchievement, [] {
        return GameState::Player->Templates()
            .GetEntityTemplateByNameThisIsExpensive("e_season_spring")
            ->entity_template_id();
    });
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    auto state = game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId);
    state.add_seasonal_tiles(); // a seasonal decoration on the first cell
    for (const int col : {1, 2}) game::test::AddBonus(state, {0, col}, 5);
    state.mutable_hints(0)->set_icon("icon_acorn");
    Begin(std::move(state));
    ASSERT_EQ(PlaceAllLetters(), 5);
    Turn().TimeTaken = 19.5f;
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    using Values = std::vector<std::string>;
    const std::pair<game::AchievementScoreRequirementType, Values> expected[] = {
        {game::CorrectLetters, {"5"}},
        {game::CompletedWords, {"2"}},
        {game::CompletedWorLen, {"3", "2"}},
        {game::CompletedPictureHints, {"1"}},
        {game::TurnPoints, {std::to_string(SavedMatch().save_state().history(0).total_score())}},
        {game::TurnDuration, {"20"}},
        {game::PerfectTurn, {"1"}},
        {game::BounsTiles, {"2"}},
        {game::Vowels, {"2"}},
        {game::MatchDifficulty, {"easy"}},
        {game::MatchType, {"practice"}},
        {game::PiggyBankFilled, {"1"}},
        {game::SeasonalTilePlaced, {"1"}},
        {game::PowerUpsUsed, {"0"}},
        {game::PowerUps, {}}};
    for (const auto& [type, values] : expected) EXPECT_EQ(turnScores[type], values) << type;

    for (const auto& board :
         {game::test::MakeBoard(1, 3, {{"cat", {0, 0}}}, game::ComputerPlayerId), MakeTestBoard()}) {
        matchId += "next";
        Begin(board);
        PlaceAllLetters(1);
        driver.Tap("SubmitButton");
        driver.Wait(Seconds(.2));
    }
    EXPECT_EQ(streakScores[game::PerfectTurn], (Values{"1", "0"})) << "only a turn with five letters can be perfect";
}

TEST_F(TurnExtrasTest, TheLeagueCountsCorrectLettersAndShowsThePoints) {
    static int counted = 0;
    counted = 0;
    const game::TestHook count(game::FeatureHooks::LogLeagueAction, [](const std::string& action, int times) {
        counted += action == "PlayValidLetter" ? times : 0;
    });
    const game::TestHook points(game::FeatureHooks::GetLeaguePointsForAction,
                                [](const std::string&, int times) { return 2 * times; });
    Begin(MakeTestBoard());
    const int placed = PlaceAllLetters();
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(1));
    EXPECT_EQ(Read("LeaguePointsAwarded"), fmt::format("+{}", 2 * placed));
    EXPECT_EQ(counted, placed);
    ContinueToNextTurn();
    EXPECT_FALSE(driver.IsShown("LeaguePointsAwarded"));
}

TEST_F(TurnExtrasTest, ADuelShowsTheTimeLeftAsARing) {
    Begin(MakeTestBoard());
    Match duel = board->Model().Match();
    duel.FormatName = "Duel";
    board->Model().SetMatch(duel, board->Model().State());
    const auto readRing = [&] {
        driver.Wait(Seconds(.1));
        return driver.Find("MyDuelTimerFill")->Get<Image>()->fillAmount;
    };
    const float initialFill = readRing();
    driver.Wait(Seconds(10));
    const float laterFill = readRing();
    EXPECT_LT(laterFill, initialFill - .05f);
    auto clockPause = Part<MatchTimer>().PauseClock();
    driver.Wait(Seconds(10));
    EXPECT_EQ(readRing(), laterFill);
    clockPause = nullptr;
    Part<MatchTimer>().AddTime(30);
    EXPECT_GT(readRing(), .98f) << "the bar is full again after time was added";

    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto wrong = std::ranges::find_if(
        Tiles(), [&](const auto* tile) { return tile->IsLetterCell() && !tile->IsAnswer(letter->Letter()); });
    Letters().MoveLetter(*letter, LetterPlace::On((*wrong)->Cell()));
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    for (const char* offer : {"more time", "another try"}) {
        EXPECT_TRUE(driver.IsShown("HelpOfferDialog")) << offer;
        driver.Wait(Seconds(26));
    }
    EXPECT_FALSE(driver.IsShown("HelpOfferDialog")) << "both offers close by themselves, since the opponent waits";
}

TEST_F(TurnExtrasTest, TheProgressOfTheLastTurnIsShownBeforeTheResult) {
    Begin(MakeTestBoard());
    const auto showsLastProgress = [&] {
        MatchHooks::TurnTaken({.Match = board->Model().Match()});
        WrapErrors(Part<OnlineOpponent>().ShowLastProgress());
        driver.Wait(Seconds(.5));
        return driver.IsShown("NotYourTurnOverlay");
    };
    EXPECT_FALSE(showsLastProgress());
    EnableExperiments({"end_turn_v2"});
    EXPECT_TRUE(showsLastProgress());
    driver.Wait(Seconds(1));
    EXPECT_FALSE(driver.IsShown("NotYourTurnOverlay"));
}

TEST_F(TurnExtrasTest, ABotThatOpensADuelTakesTimeForItsTurn) {
    Begin(MakeTestBoard());
    Pass();
    RunUntilIdle(); // waits until the bot has taken its turn, too
    Match duel = board->Model().Match();
    duel.IsPractice = false;
    duel.IsBotMatch = true;
    duel.FormatName = "Duel";
    duel.TurnCount = 0;
    board->RenderGameboard(duel, board->Model().State());
    board->StartGameLoop();
    driver.Wait(Seconds(20));
    EXPECT_EQ(board->Model().Phase(), MatchPhase::OpponentTurn);
    EXPECT_TRUE(driver.IsShown("TheirDuelTimerFill"));
    driver.Wait(Seconds(20));
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    EXPECT_FALSE(driver.IsShown("TheirDuelTimerFill"));
}

TEST_F(TurnExtrasTest, AHugeRowIndexFindsNoCell) {
    Begin(MakeTestBoard());
    EXPECT_EQ(Part<BoardLayout>().TileAt({std::numeric_limits<int>::max(), 0}), nullptr);
}

TEST_F(TurnExtrasTest, AHintAppearsAfterInactivity) {
    EnableExperiments({"tutorial_letter_hinter"});
    Begin(MakeTestBoard());
    driver.Wait(Seconds(9));
    EXPECT_FALSE(driver.IsShown("GhostLetter"));
    driver.Wait(Seconds(2));
    ASSERT_TRUE(driver.IsShown("GhostLetter"));
    driver.Wait(Seconds(1));
    const std::string letter = driver.Find("GhostLetterString")->Get<Text>()->GetText();
    const auto hinted = std::ranges::find_if(
        Tiles(), [](const auto* tile) { return tile->node->Find("FTUETileHighlight")->IsActive(); });
    ASSERT_NE(hinted, Tiles().end());
    EXPECT_TRUE((*hinted)->IsAnswer(letter));

    driver.Drag(Letters().LettersIn(LetterPlace::Tray).front()->node->Name(), TileName((*hinted)->Cell()));
    driver.Wait(Seconds(1));
    EXPECT_FALSE(driver.IsShown("GhostLetter"));
    EXPECT_FALSE((*hinted)->node->Find("FTUETileHighlight")->IsActive());
}

TEST_F(TurnExtrasTest, TheHowToPlayDialogAppearsOnceAfterLongInactivity) {
    EnableExperiments({"how_to_play_tutorial_dialog_01"});
    Begin(MakeTestBoard());
    const float timeLeft = Turn().TimeRemaining;
    driver.Wait(Seconds(40));
    EXPECT_TRUE(driver.IsShown("HowToPlayDialog"));
    EXPECT_NEAR(Turn().TimeRemaining, timeLeft - 25, 6) << "the turn's clock is paused while the dialog is open";
    driver.Back();
    driver.Wait(Seconds(30));
    EXPECT_FALSE(driver.IsShown("HowToPlayDialog")) << "the dialog does not return for some turns";
}

TEST_F(TurnExtrasTest, AVideoBeforeATurnAddsTimeAndAReward) {
    EnableExperiments({"ftue_tweaks_01", "rv_before_turn"});
    GameState::Player->record.set_turns_completed(5);
    game::SetCounter(*GameState::Player, "rv_before_turn", 10);
    auto state = MakeTestBoard();
    state.set_difficulty("Easy");
    WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand(
        {.board = std::move(state), .id = matchId, .difficulty = "Easy", .source = "test"})));
    RunUntilIdle();
    auto& scene = dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene());
    WrapErrors(scene.OpenMatch(matchId));
    RunUntilIdle();
    board = *scene.node->GetBelow<QuibbletsGameboard>();
    ASSERT_TRUE(driver.IsShown("StartGameRvBtn"));
    const int coins = CoinsHeld();
    driver.Tap("StartGameRvBtn");
    RunUntilIdle();
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Playing) << "the button also begins the turn";
    EXPECT_EQ(Turn().StartTurnTimeOverride, 150);
    EXPECT_GT(Turn().TimeRemaining, 140);
    const bool isPaidInCoins = CoinsHeld() == coins + 5;
    EXPECT_TRUE(isPaidInCoins || GameState::Player->record.expiring_wallet_size() > 0);
}

} // namespace client
