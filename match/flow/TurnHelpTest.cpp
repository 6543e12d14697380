#include "ads/offers/AdOffers.h"
#include "match/BoardTest.h"
#include "state/AdRevenue.h"
#include "state/Purchases.h"
#include "state/TestHook.h"

namespace client {

/// Tests the help that the game offers during a turn. Most of it depends on experiments.
class TurnHelpTest : public BoardTest {
protected:
    static void Override(const char* experiment, int variant) {
        (*GameState::Player->record.mutable_experiment_overrides())[experiment] = variant;
    }
    void BeginSmallMatch() {
        auto state = game::test::MakeBoard(5, 5, {{"stone", {0, 0}}, {"skate", {0, 0}, true}, {"earth", {4, 0}}},
                                           game::ComputerPlayerId);
        for (const Cell cell : game::BoardGrid(state).OpenCells()) game::test::AddBonus(state, cell, 5);
        Begin(std::move(state));
    }
};

TEST_F(TurnHelpTest, AGoodTurnIsPraisedAndAPoorOneIsNot) {
    Override("match_feedback", 1);
    BeginSmallMatch();
    const auto submitAndCheckPraise = [&] {
        if (Letters().LettersIn(LetterPlace::Tile).empty())
            Pass();
        else
            driver.Tap("SubmitButton");
        bool wasPraised = false;
        for (int frame = 0; frame < 2000 && !driver.IsShown("StartGameBtn") && !driver.IsShown("GameOverOverlay") &&
                            !driver.IsShown("HelpOfferDialog");
             ++frame) {
            wasPraised = wasPraised || driver.IsShown("feedbackLabel");
            engine->Step();
        }
        ContinueToNextTurn();
        return wasPraised;
    };
    EXPECT_FALSE(submitAndCheckPraise());
    ASSERT_EQ(PlaceAllLetters(), 5);
    EXPECT_TRUE(submitAndCheckPraise()) << "five correct letters are praised";
    EXPECT_FALSE(driver.IsShown("feedbackLabel"));
}

TEST_F(TurnHelpTest, MovedButtonIsExplainedOnceWhileTheClockIsPaused) {
    Override("done_btn_reposition_02", 1);
    BeginSmallMatch();
    ASSERT_TRUE(driver.IsShown("featurePrompt"));
    const float timeBefore = Turn().TimeRemaining;
    driver.Wait(Seconds(20));
    EXPECT_FLOAT_EQ(Turn().TimeRemaining, timeBefore);
    board->ExitMatchView();
    EXPECT_FALSE(driver.IsShown("featurePrompt"));
    Open();
    PressBack(); // closes the explanation, like its button
    EXPECT_FALSE(driver.IsShown("featurePrompt"));
    EXPECT_TRUE(Part<MatchTimer>().IsTicking());
    Open();
    EXPECT_FALSE(driver.IsShown("featurePrompt"));
}

TEST_F(TurnHelpTest, ZoomTipIsShownOnceOnLargeBoards) {
    Override("zoom_tutorial_popup", 1);
    const game::TestHook lessons(game::FeatureHooks::AreTutorialsAndLimitsOff, false);
    Begin(game::test::MakeBoard(5, 5, {{"stone", {0, 0}}}, game::ComputerPlayerId), "Hard");
    ASSERT_TRUE(driver.IsShown("ZoomTutorialDialog"));
    PressBack();
    board->ExitMatchView();
    Open();
    EXPECT_FALSE(driver.IsShown("ZoomTutorialDialog"));
}

TEST_F(TurnHelpTest, OpeningTheRulesPausesTheClock) {
    BeginSmallMatch();
    static platform::Promise<void> closed;
    closed = {};
    const game::TestHook rules(game::FeatureHooks::ShowRules, []() -> Task<void> { co_await closed; });
    driver.Tap("RulesButton");
    driver.Wait(Seconds(1));
    EXPECT_FALSE(Part<MatchTimer>().IsTicking());
    closed.Resolve();
    driver.Wait(Seconds(1));
    EXPECT_TRUE(Part<MatchTimer>().IsTicking());
    driver.Tap("MyProfilePic");
    driver.Wait(Seconds(1));
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen());
    EXPECT_FALSE(Part<MatchTimer>().IsTicking()) << "the clock is paused while the player card is open";
}

TEST_F(TurnHelpTest, AdFreeTimeIsSoldOnTheTurnCard) {
    game::IncTurnsCompletedForFeatures(*GameState::Player, 30);
    BeginSmallMatch();
    GameState::Player->record.set_turns_since_ad_free_prompt_bundle(9);
    GameState::Player->record.set_turns_completed(30);
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    MainLoop::Get().AdvanceSuspended(std::chrono::minutes(7));
    Pass();
    RunUntilIdle();
    EXPECT_EQ(Devices::Get().bridge.CallsOf("AdNetwork.Show").size(), 1u)
        << "one ad between the player's and the bot's turn";
    Tap("AdFreeContainer");
    EXPECT_FALSE(game::SeesAds(*GameState::Player, GameTime::Now()));
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, GetAdFreeBundle()), 1)
        << "the bundle that was offered has been bought";
    EXPECT_FALSE(driver.IsShown("AdFreeContainer"));
}

TEST_F(TurnHelpTest, MatchesWaitingForThePlayerAreIndicated) {
    BeginSmallMatch();
    EXPECT_FALSE(driver.IsShown("OtherMovesBadge"));
    matchId = "m2";
    BeginSmallMatch();
    EXPECT_TRUE(driver.IsShown("OtherMovesBadge"));
    EXPECT_EQ(board->NextMatchId(), "m1");
    Turn().HasSeenTurnIntro = false;
    board->StartGameLoop();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("BackToLobbyBtn")) << "the card before a turn has the button, too";
}

} // namespace client
