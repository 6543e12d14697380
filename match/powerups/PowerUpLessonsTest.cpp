#include "match/BoardTest.h"
#include "state/FeatureHooks.h"

namespace client {

class PowerUpLessonsTest : public BoardTest {
protected:
    PowerUpLessonsTest() {
        game::FeatureHooks::AreTutorialsAndLimitsOff = false;
        auto& player = GameState::Player->record;
        (*player.mutable_experiment_overrides())["forced_powerup_ftue_01"] = 1;
        for (const auto* lesson :
             GameState::Player->Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true))
            // Marks all lessons of the content as complete, so that only the lessons about power-ups start.
            game::MarkUXScriptComplete(*GameState::Player, lesson->entity_template_id());
    }
    ~PowerUpLessonsTest() override { game::FeatureHooks::AreTutorialsAndLimitsOff = true; }

    void PassTurn() {
        Pass();
        RunUntilIdle();
        for (int i = 0; i < 3 && driver.IsShown("HelpOfferDialog"); ++i) PressBack();
        if (driver.IsShown("StartGameBtn")) Tap("StartGameBtn");
    }
};

TEST_F(PowerUpLessonsTest, EachIsTaughtInItsMatchUntilItWasTapped) {
    Begin(game::test::MakeBoard(
        5, 5, {{"stone", {0, 0}}, {"skate", {0, 0}, true}, {"earth", {4, 0}}, {"heath", {0, 4}, true}},
        game::ComputerPlayerId));
    auto& player = *GameState::Player;
    EXPECT_TRUE(game::CheckFlag(player, "forced_powerup_ftue")) << "the player has received power-ups to try";
    EXPECT_EQ(game::GetResourceValue(player, game::KnownETs::DirectRevealPowerup, GameTime::Now()), 2);
    game::SetCounter(player, "MatchesStarted", 2);
    EXPECT_FALSE(driver.IsShown("PowerUpHint"));

    PassTurn();
    EXPECT_FALSE(driver.IsShown("TutorialOverlay"));
    PassTurn();
    ASSERT_EQ(board->Model().Match().TurnCount, 2);
    ASSERT_TRUE(driver.IsShown("TutorialOverlay"));
    EXPECT_FALSE(Part<MatchTimer>().IsTicking());
    EXPECT_FALSE(game::CheckFlag(player, "forced_powerup_ftue_hint"));
    Tap("PowerUpHint");
    EXPECT_TRUE(game::CheckFlag(player, "forced_powerup_ftue_hint"));
    EXPECT_TRUE(Turn().HasUsedReveal) << "the same tap uses the hint";
    EXPECT_TRUE(Part<MatchTimer>().IsTicking());
}

} // namespace client
