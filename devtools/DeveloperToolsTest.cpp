#include "devtools/DeveloperTools.h"

#include "app/GameConstants.h"
#include "app/Panic.h"
#include "devtools/DeveloperDialog.h"
#include "match/BoardTest.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/widgets/ScrollView.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/DeveloperHook.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"

namespace client {

class DeveloperToolsTest : public RunningGameTest {
protected:
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
};

TEST_F(DeveloperToolsTest, PlayersCannotOpenThem) {
    GameConstants::IsReleaseBuild = true;
    DeveloperHook::Open();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    GameConstants::IsReleaseBuild = false;
    DeveloperHook::Open();
    DeveloperHook::Open();
    RunUntilIdle();
    PressBack();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the second call opens no second dialog";
}

TEST_F(DeveloperToolsTest, OnlyDeveloperBuildsShowTheSettingsEntry) {
    Tap("SettingsButton");
    // Scrolls the settings to their last row.
    ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetBelow<ScrollView>()->SetNormalizedPosition({});
    RunUntilIdle();
    Tap("settings_developer");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<DeveloperDialog>());
    PressBack();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    GameConstants::IsReleaseBuild = true;
    for (const auto* entry : HomeEntries::Get().FindAllVisible<SettingsRow>())
        EXPECT_FALSE(entry->button && entry->button->textKey == "settings_developer");
}

TEST_F(DeveloperToolsTest, ActionsChangeThePlayerThroughCommands) {
    const auto counter = [](const char* name) { return game::GetCounterValue(*GameState::Player, name); };
    RunAction("ToggleLetterCheat");
    RunAction("AddTurnsCompleted", 7);
    RunAction("SetResource", game::KnownETs::Coins, 42);
    RunAction("NoSuchAction");
    RunUntilIdle();
    EXPECT_EQ(counter("letter_cheat"), 1);
    EXPECT_EQ(GameState::Player->record.turns_completed(), 7);
    EXPECT_EQ(CoinsHeld(), 42);
    RunAction("ToggleLetterCheat");
    RunAction("ZeroCoins");
    RunUntilIdle();
    EXPECT_EQ(counter("letter_cheat"), 0);
    EXPECT_EQ(CoinsHeld(), 0);
}

TEST_F(DeveloperToolsTest, OftenUsedButtonsKeepTheirPlaces) {
    const auto& buttons = DeveloperTools::All().buttons.at(DeveloperTools::ButtonGroup::Common);
    std::string labels;
    for (const auto& button : buttons) labels += button.label + (button.isDangerous ? "!, " : ", ");
    EXPECT_EQ(labels, "Forget Me!, Skip FTUE, Experiments!, Add Coins, Inventory, Toggle Ads, Bind Adid, Test Ads, "
                      "Time Override, Letter Cheat, Achievements, +x Turns, ");
}

TEST_F(DeveloperToolsTest, EveryPageHasContent) {
    DeveloperDialog::Display();
    RunUntilIdle();
    PressBack();
    for (const auto& [title, page] : DeveloperTools::All().pages) {
        SCOPED_TRACE(title);
        EXPECT_FALSE(page().empty());
        DeveloperDialog::Display(title);
        RunUntilIdle();
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<DeveloperDialog>());
        PressBack();
    }
}

/// Runs each test twice: for a new player, and for one who has played for a year.
class EveryButtonTest : public DeveloperToolsTest, public testing::WithParamInterface<bool> {};

TEST_P(EveryButtonTest, CausesNoErrors) {
    if (GetParam()) {
        UnlockByTurns(4000);
        for (const char* action : {"IncrementWins", "AddTotalMatches"}) RunAction(action);
        RunAction("AddTurnsCompleted", 4000);
        ServiceLocator::Time->SetTimeOffset(std::chrono::days(365));
        RunUntilIdle();
        Start();
        while (ServiceLocator::UI->IsDialogOpen()) PressBack();
    }
    // Buttons that are not tapped, since they end the game or report an error on purpose.
    const std::set<std::string> excludedButtons{"Restart App", "Hard Reload App", "Panic", "Bugsnag"};
    for (const auto& [group, buttons] : DeveloperTools::All().buttons)
        for (const auto& button : buttons) {
            if (excludedButtons.contains(button.label)) continue;
            SCOPED_TRACE(button.label);
            const platform::LogRecorder log;
            button.tap();
            RunUntilIdle();
            for (int i = 0; i < 5 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
            EXPECT_FALSE(TakePanic());
            for (const std::string& line : log.Lines())
                if (line.starts_with("error")) ADD_FAILURE() << line;
        }
}
INSTANTIATE_TEST_SUITE_P(Players, EveryButtonTest, testing::Bool());

TEST_F(DeveloperToolsTest, ATestReminderIsKeptWhenTheGameIsLeft) {
    const auto& planned = platform::Devices::Get().messages.Scheduled();
    LocalNotifManager::Get().Add(
        {.Schedule = [](const auto& schedule) { schedule(GameTime::Now() + std::chrono::minutes(1), "Tea", "Soon"); }});
    LocalNotifManager::Get().DoFullSchedule();
    DeveloperDialog::Display("Local Notif");
    RunUntilIdle();
    Tap("Fire in 10 s[0]");
    LocalNotifManager::Get().DoFullSchedule();
    EXPECT_EQ(planned.begin()->second.title, "Tea");
    EXPECT_LE(planned.begin()->second.fireTime, platform::UtcClock::now() + std::chrono::seconds(11));
}

class DeveloperMatchTest : public BoardTest {};

TEST_F(DeveloperMatchTest, AMatchIsWonOrLostAtOnce) {
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
    for (const std::string outcome : {"Win Match", "Lose Match"}) {
        matchId = outcome;
        Begin(game::test::MakeBoard(3, 5, {{"apple", {0, 0}}, {"pear", {1, 0}}, {"plum", {2, 0}}}, -1));
        DeveloperDialog::Display();
        RunUntilIdle();
        Tap(outcome);
        EXPECT_EQ(SavedMatch().status(), "Complete");
        EXPECT_EQ(game::DetermineWinner(SavedMatch().save_state()) == game::test::me, outcome == "Win Match");
        EXPECT_EQ(board->Model().Phase(), MatchPhase::Over);
    }
}

TEST_F(DeveloperToolsTest, ResultsAreShownImmediately) {
    DeveloperDialog::Display("Test Native Ads");
    RunUntilIdle();
    Tap("Show");
    std::vector<std::string> shownTexts;
    for (const auto* row : ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetAllBelow<DeveloperRowView>())
        if (const auto* text = row->node->Find("RowText"); text && text->IsActiveInTree())
            shownTexts.push_back(text->Get<platform::Text>()->GetText());
    EXPECT_TRUE(std::ranges::count(shownTexts, "Can't show test native ad, ad is not ready"));
}

TEST_F(DeveloperToolsTest, AButtonMovesTheClock) {
    const Time startTime = GameTime::Now();
    DeveloperDialog::Display("Time Override");
    RunUntilIdle();
    Tap("+30");
    EXPECT_GE(GameTime::Now(), startTime + std::chrono::days(30));
    Tap("Reset");
    EXPECT_LT(GameTime::Now(), startTime + std::chrono::days(1));
}

} // namespace client
