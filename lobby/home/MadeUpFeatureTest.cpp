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
    home.AddEntry<PuddingTab>(HomeTab::End, "Test/PuddingTab", &HasPudding);
    home.AddEntry<PuddingCard>(HomeCard::End, "Test/PuddingCard", &HasPudding);
    home.AddScreen<PuddingScreen>("PuddingScreen", "Test/PuddingScreen");
    home.AddDestination(PuddingEtid, [](const std::string&) {
        WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("PuddingScreen"));
    });
    const auto openDialog = [] { WrapErrors(AlertDialog::Display("Pudding", "Eaten")); };
    home.AddButton(HomeShortcut::End, {"Art/Icons/Star", "home_play", openDialog, &HasPudding});
    home.AddButton(SettingsRow::End, {"Art/Icons/Star", "home_play", openDialog, &HasPudding});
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

TEST_F(MadeUpFeatureTest, AppearsAndDisappearsWithoutRestart) {
    const auto listShown = [&] {
        std::string names;
        for (const char* place : {"PuddingTab", "PuddingCard", "Shortcuts/home_play"})
            if (driver.IsShown(place)) names += fmt::format("{} ", place);
        return names;
    };
    EXPECT_EQ(listShown(), "");
    SetPudding(1);
    EXPECT_EQ(listShown(), "PuddingTab PuddingCard Shortcuts/home_play ");
    Tap("PuddingTab");
    EXPECT_TRUE(driver.IsShown("PuddingPage"));
    SetPudding(0);
    EXPECT_EQ(listShown(), "");
    EXPECT_TRUE(driver.IsShown("PlayButton")) << "the home page replaces the removed page";
}

TEST_F(MadeUpFeatureTest, DoesNotMoveEntriesDuringTouch) {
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

TEST_F(MadeUpFeatureTest, OpensFromTabLinkShortcutAndSettings) {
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

TEST_F(GameTest, FailingFeatureLeavesRestOfHomeUsable) {
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    platform::Engine::Get().Part<Features>().managers.push_back(
        []() -> platform::Task<void> { throw std::runtime_error("no pudding"); });
    HomeEntries& home = HomeEntries::Get();
    const auto fail = []() -> bool { throw std::runtime_error("the condition fails"); };
    home.AddEntry<PuddingCard>(HomeCard::End, "Test/PuddingCard", fail);
    home.AddEntry<PuddingTab>(HomeTab::End, "Test/PuddingTab", fail);
    home.AddBadge(HomeBadge::Coins, fail);
    home.AddButton(HomeShortcut::End, {"Art/Icons/Star",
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

TEST_F(GameTest, RunsSessionHooksDespiteFailingOnes) {
    static std::vector<bool> newDayFlags;
    static bool wasManagerCreated, wasSuspendHandled;
    newDayFlags.clear();
    wasManagerCreated = wasSuspendHandled = false;
    for (int session = 0; session < 2; ++session) {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        auto& features = platform::Engine::Get().Part<Features>();
        features.managers.push_back([]() -> platform::Task<void> { throw std::runtime_error("no pudding"); });
        features.managers.push_back([]() -> platform::Task<void> {
            wasManagerCreated = true;
            co_return;
        });
        features.At(LifecycleEvent::Suspend, [] { throw std::runtime_error("no pudding"); });
        features.At(LifecycleEvent::Suspend, [] { wasSuspendHandled = true; });
        features.AtSessionStart([](bool) -> platform::Task<void> { throw std::runtime_error("no pudding"); });
        features.AtSessionStart([](bool isNewDay) -> platform::Task<void> {
            newDayFlags.push_back(isNewDay);
            co_return;
        });
        RunUntilIdle();
        EXPECT_TRUE(driver.IsShown("PlayButton"));
        engine->Pause(); // calls the Suspend functions, and saves the game for the second session
    }
    EXPECT_EQ(newDayFlags, (std::vector{true, false}));
    EXPECT_TRUE(wasManagerCreated && wasSuspendHandled) << "a failing feature must not stop the others";
}

/// Home must stay in the middle of the tab bar for any number of tabs.
TEST_F(RunningGameTest, KeepsHomeInMiddleOfTabBar) {
    static int visibleTabs;
    visibleTabs = 0;
    struct CountedTab : TabButton {
        static void Describe(platform::Description& d) { TabButton::Describe(d); }
    };
    HomeEntries& home = HomeEntries::Get();
    for (const int number : {0, 1, 2, 3}) // these tabs come after those of real features
        home.AddEntry<CountedTab>(HomeTab(int(HomeTab::End) + number), "Test/Tab" + std::to_string(number),
                                  [number] { return number < visibleTabs; });
    WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
    RunUntilIdle();
    for (const std::string expectedTabs : {"HS", "1HS", "12HS?", "12H3S", "12H34"}) {
        home.changed();
        std::string tabs;
        for (const platform::Node* tab : driver.Find("tabContainer")->Children()) {
            if (!tab->IsActive()) continue;
            const std::string name = tab->Name();
            tabs += name == "homeTab"         ? 'H'
                    : name == "shopTab"       ? 'S'
                    : name == "comingSoonTab" ? '?'
                                              : char('1' + std::ranges::count_if(tabs, ::isdigit));
        }
        EXPECT_EQ(tabs, expectedTabs);
        ++visibleTabs;
    }
}

} // namespace client
