// Tests that a feature can use all places of the home screen without changes to the home screen. The feature exists
// only in this test.
#include "game/GameTest.h"
#include "lobby/home/LobbyFeatureBar.h"
#include "lobby/home/LobbyScene.h"
#include "platform/input/Input.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

namespace {

constexpr int PuddingEtid = 999'001;

bool HasPudding() { return GameState::Player && game::CheckFlag(*GameState::Player, "has_pudding"); }

struct PuddingTab : TabButton {
    static void Describe(platform::Description& d) { TabButton::Describe(d); }
    void OnCreated() override {
        TabName = "PUDDING";
        Contents = platform::Node::Create("PuddingPage", node.Get()).Add<TabContent>();
    }
};
struct PuddingCard : CarouselScrollerItem {
    static void Describe(platform::Description& d) { CarouselScrollerItem::Describe(d); }
};
struct PuddingScreen : ScreenView {
    static void Describe(platform::Description& d) { ScreenView::Describe(d); }
};

void RegisterPudding() {
    HomeEntries& home = HomeEntries::Get();
    home.Show<PuddingTab>(HomeTab::End, "Test/PuddingTab", &HasPudding);
    home.Show<PuddingCard>(HomeCard::End, "Test/PuddingCard", &HasPudding);
    home.Screen<PuddingScreen>("PuddingScreen", "Test/PuddingScreen");
    home.Destination(PuddingEtid, [](const std::string&) {
        WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("PuddingScreen"));
    });
    const auto eat = [] { WrapErrors(AlertDialog::Display("Pudding", "Eaten")); };
    home.Button(HomeShortcut::End, {"Art/Icons/Star", "home_play", eat, &HasPudding});
    home.Button(SettingsRow::End, {"Art/Icons/Star", "home_play", eat, &HasPudding});
}

} // namespace

class MadeUpFeatureTest : public GameTest {
protected:
    MadeUpFeatureTest() {
        Start();
        RegisterPudding();
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
    }
    void SetPudding(int value) {
        WrapErrors(Enqueue(game::CreateSetFlagCommand("has_pudding", value)));
        RunUntilIdle();
    }
};

TEST_F(MadeUpFeatureTest, AppearsAndGoesWithoutARestart) {
    const auto isShown = [&] {
        std::string shown;
        for (const char* place : {"PuddingTab", "PuddingCard", "Shortcuts/home_play"})
            if (driver.IsShown(place)) shown += fmt::format("{} ", place);
        return shown;
    };
    EXPECT_EQ(isShown(), "");
    SetPudding(1);
    EXPECT_EQ(isShown(), "PuddingTab PuddingCard Shortcuts/home_play ");
    Tap("PuddingTab");
    EXPECT_TRUE(driver.IsShown("PuddingPage"));
    SetPudding(0);
    EXPECT_EQ(isShown(), "");
    EXPECT_TRUE(driver.IsShown("PlayButton")) << "the home page replaces the removed page";
}

TEST_F(MadeUpFeatureTest, NothingMovesUnderAFinger) {
    auto& input = platform::Input::Get();
    const auto isAnythingShown = [this] {
        return driver.IsShown("PuddingTab") || driver.IsShown("PuddingCard") || driver.IsShown("Shortcuts/home_play");
    };
    input.Press(0, {2, 2});
    SetPudding(1);
    EXPECT_FALSE(isAnythingShown());
    input.Release(0);
    for (int frame = 0; frame < 120 && !isAnythingShown(); ++frame) engine->Step();
    EXPECT_TRUE(isAnythingShown());
    EXPECT_TRUE(input.IsIgnoringTaps()) << "taps must be ignored right after elements have moved";
}

TEST_F(MadeUpFeatureTest, EveryWayLeadsThereAndBack) {
    SetPudding(1);
    Tap("PuddingTab");
    EXPECT_FALSE(driver.IsShown("PlayButton"));
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("PlayButton"));
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());

    HomeEntries::Get().OpenFeature(PuddingEtid, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("PuddingScreen"));
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("PlayButton"));

    Tap("Shortcuts/home_play/button");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AlertDialog>());
    Tap("AlertDialog/ButtonText");

    Tap("SettingsButton");
    EXPECT_EQ(driver.Find("Lines")->Children().size(), HomeEntries::Get().FindAllVisible<SettingsRow>().size());
}

TEST_F(GameTest, WhatFailsLeavesTheRestOfHomeAsItIs) {
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    platform::Engine::Get().Part<Features>().managers.push_back(
        []() -> platform::Task<void> { throw std::runtime_error("no pudding"); });
    HomeEntries& home = HomeEntries::Get();
    const auto fail = []() -> bool { throw std::runtime_error("the condition fails"); };
    home.Show<PuddingCard>(HomeCard::End, "Test/PuddingCard", fail);
    home.Show<PuddingTab>(HomeTab::End, "Test/PuddingTab", fail);
    home.Badge(HomeBadge::Coins, fail);
    home.Button(HomeShortcut::End, {"Art/Icons/Star",
                                    "home_play",
                                    [] {},
                                    {},
                                    []() -> int { throw std::runtime_error("the badge number fails"); }});
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("PlayButton"));

    auto& scene = *ServiceLocator::UI->ActiveScene();
    WrapErrors(scene.BeginShowScreenAsync("nowhere"));
    WrapErrors(dynamic_cast<LobbyScene&>(scene).OpenMatch("none"));
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AlertDialog>());
    driver.Tap("AlertDialog/ButtonText");
    RunUntilIdle();
    driver.Tap("PlayButton");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("Tile_0_0")) << "a match can still be started";
}

TEST_F(GameTest, EachSessionBeginsWithWhatFeaturesHaveToDoInIt) {
    static std::vector<bool> days;
    static bool isMade, hasLeft;
    days.clear();
    isMade = hasLeft = false;
    for (int session = 0; session < 2; ++session) {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        auto& features = platform::Engine::Get().Part<Features>();
        features.managers.push_back([]() -> platform::Task<void> { throw std::runtime_error("no pudding"); });
        features.managers.push_back([]() -> platform::Task<void> {
            isMade = true;
            co_return;
        });
        features.At(Moment::Leaving, [] { throw std::runtime_error("no pudding"); });
        features.At(Moment::Leaving, [] { hasLeft = true; });
        features.AtSessionStart([](bool) -> platform::Task<void> { throw std::runtime_error("no pudding"); });
        features.AtSessionStart([](bool isNewDay) -> platform::Task<void> {
            days.push_back(isNewDay);
            co_return;
        });
        RunUntilIdle();
        EXPECT_TRUE(driver.IsShown("PlayButton"));
        engine->Pause(); // saves the game
    }
    EXPECT_EQ(days, (std::vector{true, false}));
    EXPECT_TRUE(isMade && hasLeft) << "a failing feature must not stop the others";
}

/// Home must stay in the middle of the tab bar for any number of tabs.
TEST_F(RunningGameTest, TheBarKeepsHomeInTheMiddle) {
    static int count;
    count = 0;
    struct CountedTab : TabButton {
        static void Describe(platform::Description& d) { TabButton::Describe(d); }
    };
    HomeEntries& home = HomeEntries::Get();
    for (const int number : {0, 1, 2, 3}) // these tabs come after those of real features
        home.Show<CountedTab>(HomeTab(int(HomeTab::End) + number), "Test/Tab" + std::to_string(number),
                              [number] { return number < count; });
    WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
    RunUntilIdle();
    for (const std::string row : {"HS", "1HS", "12HS?", "12H3S", "12H34"}) {
        home.changed();
        std::string shown;
        for (const platform::Node* tab : driver.Find("tabContainer")->Children()) {
            if (!tab->IsActive()) continue;
            const std::string name = tab->Name();
            shown += name == "homeTab"         ? 'H'
                     : name == "shopTab"       ? 'S'
                     : name == "comingSoonTab" ? '?'
                                               : char('1' + std::ranges::count_if(shown, ::isdigit));
        }
        EXPECT_EQ(shown, row);
        ++count;
    }
}

} // namespace client
