#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "game/GameTest.h"
#include "platform/run/Driver.h"
#include "platform/scene/Arrangers.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/RecyclingList.h"
#include "tutorial/TutorialGesture.h"
#include "tutorial/UXScriptHighlights.h"
#include "tutorial/ViewEventCriterion.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

using namespace platform;

/// Tests how a lesson highlights a widget. Creates a row of three buttons, each of which can be highlighted.
class HighlightTest : public RunningGameTest {
protected:
    HighlightTest() {
        screen = Node::Create("screen", Bindings().SceneCanvas.Get());
        row = Node::Create("row", screen.Get());
        row->SetSize({1100, 160});
        row->Add<Row>().spacing = 20;
        for (const char* name : {"left", "middle", "right"}) AddButton(name);
        engine->Step();
    }

    static const SceneBindings& Bindings() { return ServiceLocator::UI->Canvases(); }
    Node& AddButton(const std::string& name) {
        Node& button = *Assets::Get().Create("UI/Looks/GreenButton", row.Get());
        button.SetName(name);
        button.Add<UXHighlightableElement>().HighlightKey = name;
        button.Get<Button>()->tapped.Add(button, [this, name] { tapped += name + " "; });
        return button;
    }
    std::string RowNames() const {
        std::string names;
        for (const Node* child : row->Children()) names += child->Name() + " ";
        return names;
    }
    static game::UXHighlightElement Element(const std::string& name) {
        game::UXHighlightElement element;
        element.set_name(name);
        return element;
    }
    static Vec2 ScreenPositionOf(const Node& node) { return Engine::Get().WorldToScreen(node.WorldPosition()); }

    Ref<Node> screen, row;
    UXScriptHighlights highlights;
    std::string tapped;
};

TEST_F(HighlightTest, LiftsAWidgetAboveTheDimmedScreenAndPutsItBack) {
    Node& middle = *row->Find("middle");
    const Vec2 place = ScreenPositionOf(middle), right = ScreenPositionOf(*row->Find("right"));
    Bindings().TutorialClickCatch->SetActive(true);
    EXPECT_THROW(driver.Tap("middle"), DriveError);
    ASSERT_TRUE(highlights.DoHighlight(Element("middle")));
    engine->Step();

    EXPECT_EQ(middle.Parent(), Bindings().HighlightStage.Get());
    EXPECT_TRUE(middle.IsActiveInTree());
    EXPECT_EQ(ScreenPositionOf(middle), place);
    EXPECT_EQ(RowNames(), "left middle right ") << "a placeholder takes the place of the highlighted button";
    EXPECT_EQ(ScreenPositionOf(*row->Find("right")), right);
    EXPECT_EQ(ServiceLocator::UI->Highlightables().Get("middle").size(), 1u)
        << "the placeholder does not register the button's key";
    driver.Tap("middle");
    EXPECT_THROW(driver.Tap("left"), DriveError);

    row->SetAnchoredPosition({0, -300}); // the row moves while its button is highlighted
    highlights.ClearHighlightedElements();
    Bindings().TutorialClickCatch->SetActive(false);
    engine->Step();
    EXPECT_EQ(middle.Parent(), row.Get());
    EXPECT_EQ(RowNames(), "left middle right ");
    EXPECT_NEAR(ScreenPositionOf(middle).y, place.y - 300, .01f);
    driver.Tap("middle");
    EXPECT_EQ(tapped, "middle middle ");
}

TEST_F(HighlightTest, HighlightsWidgetsThatAppearLater) {
    game::UXScriptAction step;
    *step.add_highlight_elements() = Element("new");
    highlights.HighlightRelevantItems(step);
    EXPECT_FALSE(Bindings().HighlightStage->IsActiveInTree());
    Node& lateButton = AddButton("new");
    lateButton.Get<UXHighlightableElement>()->Register(); // before the row has positioned the new button
    highlights.RetryPending();
    engine->Step();
    EXPECT_EQ(lateButton.Parent(), Bindings().HighlightStage.Get());
    EXPECT_EQ(ScreenPositionOf(lateButton), ScreenPositionOf(*row->Find("new")));
    EXPECT_GT(ScreenPositionOf(lateButton).x, ScreenPositionOf(*row->Find("right")).x);
}

TEST_F(HighlightTest, LeavesNothingBehind) {
    Node &left = *row->Find("left"), &middle = *row->Find("middle");
    for (const char* name : {"left", "middle"}) highlights.DoHighlight(Element(name));
    Node& elsewhere = Node::Create("elsewhere", screen.Get());
    left.SetParent(&elsewhere);
    DestroyNow(middle);
    highlights.ClearHighlightedElements();
    EXPECT_EQ(RowNames(), "right ") << "placeholders of deleted or moved buttons are removed";
    EXPECT_EQ(left.Parent(), &elsewhere);

    highlights.DoHighlight(Element("right"));
    DestroyNow(screen);
    highlights.ClearHighlightedElements();
    EXPECT_EQ(Bindings().HighlightStage->ChildCount(), 0) << "highlighted buttons of a closed screen are removed";
}

/// A list whose rows can be highlighted. The highlight key of a row is its index.
struct HighlightableRows : Component, ListDataSource {
    Ref<ListCell> row;
    int GetNumberOfCells(RecyclingList&) override { return 30; }
    float GetCellViewSize(RecyclingList&, int) override { return 200; }
    ListCell* GetCellView(RecyclingList& list, int index, int) override {
        ListCell& cell = list.GetCellView(*row);
        auto& element = cell.node->GetOrAdd<UXHighlightableElement>();
        element.UnRegister();
        element.HighlightKey = std::to_string(index);
        element.Register();
        return &cell;
    }
};

TEST_F(HighlightTest, ListStaysCompleteWhileARowIsHighlighted) {
    Node &window = Node::Create("list", screen.Get()), &row = Node::Create("row", &window);
    window.SetSize({1000, 1000});
    row.SetActive(false);
    auto& rows = window.Add<HighlightableRows>();
    auto& list = window.Add<RecyclingList>();
    rows.row = row.Add<ListCell>();
    list.SetDataSource(rows);
    for (const float scrolled : {0.f, 300.f, 2000.f}) {
        list.ReloadData();
        engine->Step();
        ASSERT_TRUE(highlights.DoHighlight(Element("1")));
        list.SetScrollPosition(scrolled);
        engine->Step();
        highlights.ClearHighlightedElements();
        engine->Step();
        EXPECT_EQ(Bindings().HighlightStage->ChildCount(), 0);
        list.SetScrollPosition(0);
        std::multiset<float> rowOffsets;
        for (const Node* child : list.GetScrollView().Content().Children())
            if (child->IsActive()) rowOffsets.insert(std::round(-child->OffsetMax().y));
        EXPECT_EQ(rowOffsets, (std::multiset<float>{0, 200, 400, 600, 800})) << "after scrolling to " << scrolled;
    }
}

TEST_F(HighlightTest, RestoresAWidgetThatWasHighlightedTwice) {
    Node &middle = *row->Find("middle"), &glow = Node::Create("glow", &middle),
         &finger = Node::Create("finger", &middle);
    Canvas::SetBands({"Low"});
    auto& canvas = middle.Add<Canvas>();
    canvas.band = "Low";
    glow.SetActive(false);
    middle.Get<UXHighlightableElement>()->ToggledHighlightObjects = {glow};
    finger.Add<TutorialGesture>();
    for (int i = 0; i < 2; ++i) highlights.DoHighlight(Element("middle"));
    EXPECT_TRUE(glow.IsActiveInTree() && finger.IsActiveInTree());
    EXPECT_FALSE(canvas.IsDrawnSeparately());
    EXPECT_FALSE(row->Find("finger")->IsActive()) << "the placeholder shows no second finger";
    highlights.ClearHighlightedElements();
    EXPECT_FALSE(glow.IsActive());
    EXPECT_EQ(canvas.band, "Low");
    EXPECT_EQ(RowNames(), "left middle right ");
    Canvas::SetBands({});
}

TEST(ViewEventCriterionTest, MatchesEventsByNameAndCriteria) {
    const auto button = [](const char* id) {
        game::ViewEvent event;
        event.mutable_button_clicked()->set_button_id(id);
        return event;
    };
    const auto command = [](const char* name) {
        game::ViewEvent event;
        event.mutable_command_enqueued()->set_command_name(name);
        return event;
    };
    game::ViewEvent popup;
    popup.mutable_popup_opened()->set_popup_name("Shop");
    const struct {
        const char *name, *criteria;
        game::ViewEvent event;
        bool isMatch;
    } cases[] = {
        {"ButtonClicked", "", button("Play"), true},
        {"ButtonClicked", "pLAY", button("Play"), true},
        {"ButtonClicked", "Stop", button("Play"), false},
        {"buttonClicked", "", button("Play"), false},
        {"CommandEnqueued", "SetFlag", command("SetFlag"), true},
        {"CommandEnqueued", "setflag", command("SetFlag"), false},
        {"PopupOpened", "Anything", popup, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.name, c.criteria));
        game::UXScriptViewEventCriteria criteria;
        criteria.add_events()->set_event_name("None of these");
        auto& entry = *criteria.add_events();
        entry.set_event_name(c.name);
        entry.set_event_criteria(c.criteria);
        EXPECT_EQ(game::Match(criteria, c.event), c.isMatch);
    }
}

TEST(ViewEventCriterionTest, NotifiesOnceAndCanWatchAgainInTheCallback) {
    ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
    game::UXScriptViewEventCriteria criteria;
    criteria.add_events()->set_event_name("GameLoopStarted");
    const auto criterion = std::make_shared<ViewEventCriterion>();
    std::string steps;
    criterion->BeginWatch(criteria, [&] {
        steps += "one ";
        criterion->BeginWatch(criteria, [&] { steps += "two "; });
    });
    for (const char* expected : {"one ", "one two ", "one two "}) {
        RaiseViewEvent(game::GameLoopStartedViewEvent());
        EXPECT_EQ(steps, expected);
    }
}

} // namespace client
