#include "game/GameTest.h"
#include "match/guides/TutorialDialogs.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "tutorial/QuibbletsTutorialView.h"
#include "tutorial/UXScriptManager.h"

namespace client {

using TutorialViewTest = RunningGameTest;

TEST_F(TutorialViewTest, LessonRequiresReadingAllPages) {
    const auto closed = QuibbletsTutorialView::ShowTutorial(false);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("CloseButton"));
    EXPECT_TRUE(driver.IsShown("SkipButton"));
    PressBack();
    EXPECT_FALSE(closed.IsReady());
    for (int page = 1; page < 4; ++page) {
        EXPECT_FALSE(driver.IsShown("ContinueButton"));
        Tap("ForwardButton");
    }
    EXPECT_FALSE(driver.IsShown("SkipButton"));
    Tap("ContinueButton");
    EXPECT_TRUE(closed.IsReady());
}

TEST_F(TutorialViewTest, HelpCanBeClosedAtAnyTime) {
    const auto closed = QuibbletsTutorialView::ShowTutorial(true);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("SkipButton"));
    Tap("ForwardButton");
    PressBack();
    EXPECT_FALSE(closed.IsReady()) << "the back button returns to the previous page";
    PressBack();
    EXPECT_TRUE(closed.IsReady());
}

TEST_F(TutorialViewTest, SkippingAsksFirstAndLeavesAMatchToPlay) {
    const auto closed = QuibbletsTutorialView::ShowTutorial(false);
    RunUntilIdle();
    Tap("SkipButton");
    Tap("stay");
    EXPECT_FALSE(closed.IsReady());
    EXPECT_EQ(game::GetFlag(*GameState::Player, game::Flag_FTUEComplete, -1), -1);
    Tap("SkipButton");
    Tap("skip");
    EXPECT_TRUE(closed.IsReady());
    EXPECT_EQ(game::GetFlag(*GameState::Player, game::Flag_FTUEComplete, -1), 1);
    EXPECT_EQ(GameState::Player->record.practice_matches_size(), 1);
}

TEST_F(TutorialViewTest, WhatWasExplainedIsRemembered) {
    const auto answer = DuelMatchTutorialDialog::Display(true);
    PressBack();
    EXPECT_FALSE(answer.Result());
    EXPECT_TRUE(game::CheckFlag(*GameState::Player, "has_seen_duel_match_tutorial"));
}

/// Tests that a lesson ends if an element that it needs does not appear. Otherwise the lesson would block the player.
TEST_F(TutorialViewTest, LessonWithoutItsElementsEndsIncomplete) {
    UXScriptManager::areLessonsOff = false;
    for (const char* name : {"e_ftue_first_turn", "e_ftue_solo_game"}) {
        // The first lesson needs a board, and the second highlights parts of a solo puzzle. Neither is on the screen.
        SCOPED_TRACE(name);
        const auto* lesson = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
        ServiceLocator::UXScripts->BeginUXScript(lesson->entity_template_id());
        driver.Wait(platform::Seconds(6));
        EXPECT_FALSE(ServiceLocator::UXScripts->IsScriptActive());
        EXPECT_FALSE(game::IsUXScriptComplete(*GameState::Player, lesson->entity_template_id()));
        EXPECT_FALSE(ServiceLocator::UI->Canvases().TutorialClickCatch->IsActive());
    }
    UXScriptManager::areLessonsOff = true;
}

} // namespace client
