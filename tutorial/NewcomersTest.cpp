// Simulates new players who follow, skip or leave the lessons.
#include "ads/videos/RewardedVideo.h"
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/QuibbletsGameboard.h"
#include "modes/solo/SoloModeManager.h"
#include "platform/widgets/TextField.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PuzzleDates.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/UXScriptManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

class Newcomer : public GameTest {
public:
    Newcomer() {
        UXScriptManager::areLessonsOff = false;
        Start();
    }
    ~Newcomer() override { UXScriptManager::areLessonsOff = true; }

    /// Does the next thing that the screen suggests, such as tapping a button or placing a letter.
    void Act() {
        if (ServiceLocator::UI->IsDialogOpen()) return Answer();
        for (const char* button : {"StartGameBtn", "TutorialOverlay/ContinueButton", "tutorialRematchButton", "lobby",
                                   "GameOverOverlay/rematchButton", "LobbyButton", "random"})
            if (driver.IsShown(button)) return Touch(button);
        if (IsHighlighted("PowerUpHint")) return Touch("PowerUpHint");
        if (!IsOnBoard()) return Touch("PlayButton");
        if (!PlaceOne()) Touch("SubmitButton");
    }
    /// Continues from any screen until the player has completed a turn.
    void TakeATurn() {
        const int before = game::TotalTurnsAndFTUETurns(*GameState::Player);
        for (int i = 0; i < 40 && game::TotalTurnsAndFTUETurns(*GameState::Player) == before; ++i) Act();
        EXPECT_GT(game::TotalTurnsAndFTUETurns(*GameState::Player), before) << "the player cannot complete a turn";
    }
    static int StartedMatches() { return game::GetCounterValue(*GameState::Player, "MatchesStarted"); }
    static bool IsComplete(const char* lesson) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(lesson);
        return game::IsUXScriptComplete(*GameState::Player, record->entity_template_id());
    }
    static bool IsOnBoard() { return Board() && Board()->Model().Phase() != MatchPhase::Idle; }
    static QuibbletsGameboard* Board() { return ShownBoard().get(); }
    template <class T> static T& Part() { return *Board()->node->Get<T>(); }

    void Touch(const char* name) {
        driver.Tap(name);
        RunUntilIdle();
    }
    void Skip() {
        WrapErrors(game::FeatureHooks::SkipTutorial(false));
        RunUntilIdle();
    }
    void Restart() {
        Start();
        RunUntilIdle();
    }
    /// Goes back, if the screen allows it.
    void GoBack() { PressBack(); }

protected:
    void TestBody() override {}

private:
    /// Whether a lesson highlights this element, by lifting it above the dimmed screen.
    bool IsHighlighted(const char* name) const {
        const auto* node = driver.Find(name);
        return node && node->Parent() == ServiceLocator::UI->Canvases().HighlightStage.Get();
    }
    void Answer() {
        for (const char* button : {"take", "claim", "ok", "OKButton", "CloseButton", "play"})
            if (driver.IsShown(button) && TryTouch(button)) return;
        PressBack();
    }
    /// Taps a button. Returns false if that is not possible, for instance because a dialog covers the button.
    bool TryTouch(const char* name) {
        try {
            Touch(name);
        } catch (const platform::DriveError&) {
            return false;
        }
        return true;
    }
    bool PlaceOne() {
        for (const auto& letter : Part<TurnLetters>().LettersIn(LetterPlace::Tray)) {
            if (!letter->isDraggable) continue;
            for (const auto* tile : Part<BoardLayout>().Tiles()) {
                if (!tile->IsLetterCell() || tile->IsSolved() || tile->AttachedLetter() ||
                    !tile->IsAnswer(letter->Letter()))
                    continue;
                driver.Drag(letter->node->Name(), tile->node->Name());
                RunUntilIdle();
                if (letter->place.kind == LetterPlace::Tile) return true;
            }
        }
        return false;
    }
};

class NewcomersTest : public Newcomer {};

TEST_F(NewcomersTest, IsLedThroughTheFirstMatches) {
    ASSERT_TRUE(IsOnBoard()) << "the game begins with a match";
    EXPECT_EQ(Board()->Model().State().level_id(), "1663084827914161000");
    ASSERT_TRUE(TutorialOverlay::IsShown());
    EXPECT_FALSE(Part<MatchTimer>().IsTicking());
    const auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
    EXPECT_EQ(std::ranges::count_if(tray, [](const auto& letter) { return letter->isDraggable; }), 1);
    TakeATurn();
    EXPECT_TRUE(IsComplete("e_ftue_first_turn"));
    EXPECT_FALSE(IsComplete("e_ftue_curated_powerup_step"));
    for (int i = 0; i < 300 && !IsComplete("e_ftue_qb_01_step_03"); ++i) Act();
    for (const char* lesson : {"e_ftue_step_initial", "e_ftue_curated_powerup_step", "e_ftue_qb_01_step_03"})
        EXPECT_TRUE(IsComplete(lesson)) << lesson;
    EXPECT_EQ(StartedMatches(), 3) << "the lesson after the first matches has appeared in time";
    TakeATurn();
}

TEST_F(NewcomersTest, LessonWaitsForTheNextLetterIfAPlacedOneReturnsToItsCell) {
    const auto nextLetter = [] {
        const auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
        const auto next = std::ranges::find_if(tray, [](const auto& letter) { return letter->isDraggable; });
        return next == tray.end() ? -1 : (*next)->place.slot;
    };
    EXPECT_EQ(nextLetter(), 0);
    Act();
    ASSERT_EQ(nextLetter(), 1);
    const auto& placed = *Part<TurnLetters>().LettersIn(LetterPlace::Tile).front();
    const auto place = placed.place;
    const auto tiles = Part<BoardLayout>().Tiles();
    const auto clue = std::ranges::find_if(tiles, [](const auto* tile) { return !tile->IsLetterCell(); });
    ASSERT_NE(clue, tiles.end());
    driver.Drag(placed.node->Name(), (*clue)->node->Name());
    RunUntilIdle();
    EXPECT_EQ(placed.place, place);
    EXPECT_EQ(nextLetter(), 1);
}

/// Tests new players whose game is connected to a service.
class ConnectedNewcomersTest : TestService, public Newcomer {};

TEST_F(ConnectedNewcomersTest, AreAskedWhoTheyAreAfterTheirFirstMatch) {
    ASSERT_TRUE(IsOnBoard()) << "the game begins with a match";
    for (int i = 0; i < 120 && !driver.IsShown("save"); ++i) Act();
    ASSERT_TRUE(driver.IsShown("save"));
    driver.Find("InputText")->Get<platform::TextField>()->SetText("Albert");
    Touch("save");
    EXPECT_EQ(ServiceLocator::Social->Me().ScreenNameWithoutSuffix(), "Albert");
    TakeATurn();
    EXPECT_TRUE(Board()->Model().State().level_id().starts_with("tutorial_")) << "the second match is easy, too";
}

TEST_F(ConnectedNewcomersTest, CanLeaveTheFirstMatch) {
    TakeATurn();
    PressBack();
    EXPECT_FALSE(IsOnBoard());
    EXPECT_FALSE(driver.IsShown("save"));
    EXPECT_TRUE(driver.IsShown("PlayButton"));
}

TEST_F(ConnectedNewcomersTest, SeeNoDialogsBeforeTheAccountSetup) {
    SimulateNotifications(); // shows notifications in dialogs, as the desktop version does
    SimulateAds();
    Restart();
    for (int i = 0; i < 120 && !driver.IsShown("save"); ++i) {
        ASSERT_FALSE(ServiceLocator::UI->IsDialogOpen());
        Act();
    }
    EXPECT_TRUE(driver.IsShown("save"));
}

TEST_F(NewcomersTest, CanUseTheHomeScreenAfterLeavingTheFirstMatch) {
    TakeATurn();
    EXPECT_TRUE(IsComplete("e_ftue_first_turn"));
    PressBack();
    EXPECT_FALSE(IsOnBoard());
    EXPECT_FALSE(TutorialOverlay::IsShown());
    Touch("SettingsButton");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
    PressBack();
    Touch("ContinueButton");
    EXPECT_TRUE(IsOnBoard());
    TakeATurn();
}

TEST_F(NewcomersTest, FirstLessonStartsAgainIfTheGameWasClosed) {
    ASSERT_TRUE(TutorialOverlay::IsShown());
    engine->Pause(); // saves the game
    Restart();
    ASSERT_TRUE(IsOnBoard());
    TakeATurn();
    EXPECT_TRUE(IsComplete("e_ftue_first_turn"));
}

TEST_F(NewcomersTest, PlayersOfOtherLanguagesGetPictureBoards) {
    engine.reset();
    const TempFolder phone;
    platform::Devices::Use({phone.Path()});
    platform::Devices::Get().store.preferences.SetString("Locale", "ru");
    Start();
    ASSERT_TRUE(IsOnBoard());
    EXPECT_EQ(Board()->Model().State().level_id(), "1663084827914161000");
    TakeATurn();
    EXPECT_TRUE(IsComplete("e_ftue_first_turn"));
    for (int i = 0; i < 200 && StartedMatches() < 3; ++i) Act();
    EXPECT_EQ(Board()->Model().State().level_id(), "pictures_3");
}

TEST_F(NewcomersTest, PlayButtonOpensANewMatchAfterTheFirstTurn) {
    const auto level = [] { return Board()->Model().State().level_id(); };
    const std::string first = level();
    for (int letter = 0; letter < 3; ++letter) Act(); // places letters as the lesson says
    auto& turn = Board()->Model().Turn();
    turn.TimeTaken += std::exchange(turn.TimeRemaining, 9) - 9;
    PressBack();
    EXPECT_EQ(Read("NewMatchText"), "Continue your match");
    Touch("PlayButton");
    EXPECT_EQ(level(), first) << "the level stays the same until the first turn is complete";
    EXPECT_GT(Board()->Model().Turn().TimeRemaining, 60);
    TakeATurn();
    PressBack();
    EXPECT_EQ(Read("NewMatchText"), "New match");
    Touch("PlayButton");
    EXPECT_NE(level(), first);
}

TEST_F(NewcomersTest, CanPlayOnAfterClosingTheGameInThePowerUpLesson) {
    const auto isTaught = [] { return game::CheckFlag(*GameState::Player, "powerup_bar_quantity_visible"); };
    for (int i = 0; i < 200 && !isTaught(); ++i) Act();
    ASSERT_TRUE(isTaught());
    Restart();
    TakeATurn();
}

TEST_F(NewcomersTest, MatchContinuesAfterSkippingALesson) {
    Touch("TutorialOverlay/SkipButton");
    const auto* overlay = driver.Find("TutorialOverlay");
    ASSERT_TRUE(overlay);
    EXPECT_FALSE(overlay->Get<platform::OpacityGroup>()->blocksTouches) << "the invisible text lies above the question";
    Touch("skip");
    EXPECT_EQ(GameState::Player->record.practice_matches_size(), 1);
    EXPECT_TRUE(IsComplete("e_ftue_curated_powerup_step")) << "the other lessons are skipped, too";
    ASSERT_TRUE(IsOnBoard());
    EXPECT_FALSE(TutorialOverlay::IsShown());
    EXPECT_TRUE(Part<MatchTimer>().IsTicking());
    EXPECT_TRUE(driver.IsShown("BackButton"));
    EXPECT_TRUE(Part<TurnLetters>().LockedDropTargets().empty()) << "letters can be placed on any cell";
    TakeATurn();
}

TEST_F(NewcomersTest, SoloPuzzleIsExplainedOnce) {
    Skip();
    UnlockByTurns(38); // unlocks solo puzzles
    GameState::Player->record.mutable_flags()->erase("UXScript_76029");
    RunUntilIdle();
    while (ServiceLocator::UI->IsDialogOpen()) PressBack(); // closes the dialogs of the home screen
    const auto play = [&] {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "test");
        RunUntilIdle();
    };
    play();
    ASSERT_TRUE(TutorialOverlay::IsShown());
    PressBack();
    EXPECT_TRUE(TutorialOverlay::IsShown()) << "the back button does not close the text";
    const auto secondLesson = ServiceLocator::UXScripts->RunTutorial({game::SoloGameScriptContext});
    EXPECT_TRUE(secondLesson.IsReady() && !secondLesson.Result()) << "only one lesson can run at a time";
    Touch("TutorialOverlay/ContinueButton");
    EXPECT_FALSE(TutorialOverlay::IsShown());
    const auto* board = SoloModeManager::GetGameStateForDay(game::LocalDayNumber(GameTime::Now()));
    EXPECT_TRUE(board && board->has_last_played()) << "the player's time has begun";
    EXPECT_TRUE(IsComplete("e_ftue_solo_game"));
    PressBack();
    play();
    EXPECT_FALSE(TutorialOverlay::IsShown());
    GameState::Player->record.mutable_flags()->erase("UXScript_76029");
    const auto abandonedLesson = ServiceLocator::UXScripts->RunTutorial({game::SoloGameScriptContext});
    RunUntilIdle();
    EXPECT_FALSE(abandonedLesson.IsReady());
    ServiceLocator::UXScripts->LeaveLesson();
    RunUntilIdle();
    EXPECT_TRUE(abandonedLesson.IsReady()) << "a caller that waits for the lesson continues";
}

namespace {

const Trial newcomers("newcomers", 6, 1000, [](int seed, int rounds) {
    std::map<std::string, int> outcomes;
    Random dice(seed);
    for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE(fmt::format("newcomer {}", round));
        Newcomer player;
        for (int steps = dice.Next(round % 2 ? 12 : 60); steps > 0; --steps) player.Act();
        const int outcome = round % 3;
        if (outcome == 0) player.Skip();
        if (outcome == 1) player.Restart();
        if (outcome == 2) player.GoBack();
        ++outcomes[std::array{"skipped", "cut by a restart", "left"}[outcome]];
        player.TakeATurn();
    }
    return fmt::format("{} newcomers: {} skipped, {} were cut by a restart, {} left", rounds, outcomes["skipped"],
                       outcomes["cut by a restart"], outcomes["left"]);
});

} // namespace
} // namespace client
