#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/widgets/WidgetTest.h"
#include "state/TestHook.h"
#include "ui/BaseScene.h"
#include "ui/ConfirmLeavingScreen.h"
#include "ui/TestLayouts.h"

namespace client {

using platform::Ref;
using platform::Task;
using namespace std::chrono_literals;

namespace {

std::string events;

struct Page : ScreenView {
    static void Describe(platform::Description& d) { ScreenView::Describe(d); }
    void RecordEvent(const char* event) { events += fmt::format("{} {}, ", Id(), event); }
    void OnShowing(bool back) override { RecordEvent(back ? "returns" : "comes"); }
    void OnShown(bool back) override {
        RecordEvent("is there");
        ScreenView::OnShown(back);
    }
    void OnHidding(bool back) override {
        RecordEvent("goes");
        ScreenView::OnHidding(back);
    }
    void OnHidden(bool) override { RecordEvent("is gone"); }
};

struct House : BaseScene {
    static void Describe(platform::Description& d) { BaseScene::Describe(d); }
    Task<void> HandleBackToNullScene() override {
        events += "nowhere to go, ";
        co_return;
    }
};

} // namespace

class ScreenViewTest : public platform::WidgetTest {
protected:
    ScreenViewTest() {
        platform::RegisterComponent<Page>();
        layouts.Write("Attic", "<Page/>");
        house = layouts.Create<House>(R"(
            <House>
              <Page name="screenViews" self="screenView" id="hall"/>
              <Page name="screenViews" self="screenView" id="kitchen"/>
              <Node name="screenViews" id="attic" assetPath="Attic"/>
              <Image name="ClickCatch" opacity="0" catch="" off=""/>
            </House>)",
                                      screen);
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        WrapErrors(house->Setup({}));
        events.clear();
    }

    /// Returns the events since the last call of TakeEvents.
    std::string TakeEvents() { return std::exchange(events, {}); }
    std::string ShownIds() const {
        std::string shown;
        for (const Page* page : house->node->GetAllBelow<Page>())
            if (page->IsActive()) shown += page->Id() + " ";
        return shown;
    }

    TestLayouts layouts;
    Ref<House> house;
};

TEST_F(ScreenViewTest, ShowsScreensAndGoesBack) {
    house->ShowScreen("hall");
    EXPECT_FALSE(house->InputEnabled()) << "input is disabled while the screen is created";
    engine.RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "hall comes, hall is there, ");

    const platform::Node& attic = *house->GetScreenView("attic")->node;
    EXPECT_EQ(TakeEvents(), "attic goes, attic is gone, ") << "a new screen is hidden first";
    house->ShowScreen("attic");
    EXPECT_FALSE(house->InputEnabled());
    house->ShowScreen("kitchen"); // a second tap during the transition
    EXPECT_EQ(TakeEvents(), "hall goes, attic comes, ");
    EXPECT_TRUE(platform::Input::Get().IsIgnoringTaps());
    EXPECT_FLOAT_EQ(attic.AnchoredPosition().x, platform::designWidth) << "the screen slides in from the right";
    engine.RunUntilIdle();
    EXPECT_TRUE(house->InputEnabled());
    EXPECT_EQ(TakeEvents(), "hall is gone, attic is there, ");
    EXPECT_FLOAT_EQ(attic.AnchoredPosition().x, 0);
    EXPECT_EQ(ShownIds(), "attic ");

    ScreenView& activeScreen = *house->GetActiveScreenView();
    // The second press has no effect, since the screen is still sliding.
    for (int press = 0; press < 2; ++press) activeScreen.OnEscapePressed();
    EXPECT_FLOAT_EQ(house->GetScreenView("hall")->node->AnchoredPosition().x, -platform::designWidth);
    engine.RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "attic goes, hall returns, attic is gone, hall is there, ");
    house->GetActiveScreenView()->Back();
    engine.RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "hall goes, nowhere to go, hall is gone, ");
    EXPECT_EQ(ShownIds(), "");

    for (const char* id : {"hall", "kitchen", "attic"}) {
        house->ShowScreen(id);
        engine.RunUntilIdle();
    }
    for (const char* expected : {"kitchen ", "hall "}) {
        house->GetActiveScreenView()->Back();
        engine.RunUntilIdle();
        EXPECT_EQ(ShownIds(), expected);
    }

    EXPECT_FALSE(house->ShowScreenAsync(std::string("cellar")).Result());
}

TEST_F(ScreenViewTest, StaysIfLeavingIsNotConfirmed) {
    house->ShowScreen("hall");
    engine.RunUntilIdle();
    const game::TestHook refusesToLeave(ConfirmLeavingScreen, [] -> Task<bool> { co_return false; });
    house->ShowScreen("kitchen");
    engine.RunUntilIdle();
    EXPECT_EQ(ShownIds(), "hall ");
    EXPECT_TRUE(house->InputEnabled());
    const InputLock paymentLock(*house);
    std::optional<InputLock> transitionLock(*house);
    transitionLock.reset();
    EXPECT_FALSE(house->InputEnabled()) << "the other lock is still active";
}

TEST_F(ScreenViewTest, ShowsLastRequestedScreen) {
    for (const char* id : {"hall", "kitchen", "hall", "attic"}) {
        WrapErrors(house->ShowScreenAsync(std::string(id)));
        engine.Step(100ms);
    }
    engine.RunUntilIdle();
    EXPECT_EQ(ShownIds(), "attic ");
    WrapErrors(house->GetActiveScreenView()->BackAsync(false));
    WrapErrors(house->ShowScreenAsync(std::string("kitchen")));
    engine.RunUntilIdle();
    EXPECT_EQ(ShownIds(), "kitchen ");
}

TEST_F(ScreenViewTest, SceneCanBeDestroyedDuringTransition) {
    const platform::LogRecorder log;
    house->ShowScreen("hall");
    engine.RunUntilIdle();
    house->ShowScreen("kitchen");
    WrapErrors(house->ShowScreenAsync(std::string("attic")));
    engine.Step(100ms);
    TakeEvents();
    DestroyNow(house->node);
    engine.Step(1s);
    engine.Step(1s);
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(log.Lines().size(), 0u);
}

} // namespace client
