#include "platform/input/Input.h"
#include "platform/input/Hits.h"
#include "platform/input/ScreenKeyboard.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Button.h"

#include <gtest/gtest.h>

namespace platform {

/// Tests how touches reach the nodes. `RecordEvents` makes a node log its events in `eventLog`.
class InputTest : public testing::Test {
protected:
    Node& AddBox(const char* name, Node& parent, Rect area) {
        Node& node = Node::Create(name, &parent);
        node.SetAnchors({0, 0}, {0, 0});
        node.SetOffsets(area.Position(), area.Position() + area.Size());
        return node;
    }
    void RecordEvents(Node& node, std::initializer_list<std::string_view> kinds) {
        auto& events = node.Add<PointerEvents>();
        const std::pair<const char*, Signal<PointerEvent&>*> all[] = {
            {"down", &events.down},   {"up", &events.up},           {"click", &events.click}, {"enter", &events.enter},
            {"leave", &events.leave}, {"start", &events.dragStart}, {"drag", &events.drag},   {"end", &events.dragEnd}};
        for (const auto& [kind, signal] : all)
            if (std::ranges::find(kinds, kind) != kinds.end())
                signal->Add(node, [this, &node, kind](PointerEvent& event) {
                    eventLog += fmt::format("{}.{} ", node.Name(), kind);
                    last = event;
                });
    }
    /// Presses a finger at the first position, moves it to the next position in each frame, and releases it. Returns
    /// the events.
    std::string Swipe(std::vector<Vec2> positions, int finger = 0) {
        input.Press(finger, positions.front());
        engine.Step();
        for (const Vec2 position : positions | std::views::drop(1)) {
            input.Move(finger, position);
            engine.Step();
        }
        input.Release(finger);
        engine.Step();
        return TakeEvents();
    }
    std::string TakeEvents() { return std::exchange(eventLog, {}); }

    Engine engine;
    Input& input = Input::Get();
    Node& screen = []() -> Node& {
        Node& root = Node::Create("screen");
        root.Add<Canvas>();
        return root;
    }();
    std::string eventLog;
    PointerEvent last;
};

TEST_F(InputTest, SmallButtonsAreAsLargeAsAFinger) {
    engine.SetScreenSize({1242, 2688});
    Node& page = AddBox("page", screen, {0, 0, 1000, 1000});
    page.Add<Image>().catchesTouches = true;
    auto& small = AddBox("small", page, {400, 400, 60, 60}).Add<Button>();
    AddBox("neighbour", page, {480, 400, 200, 200}).Add<Button>();
    AddBox("covered", page, {100, 100, 60, 60}).Add<Button>();
    AddBox("sheet", page, {80, 80, 100, 100}).Add<Image>().catchesTouches = true;
    AddBox("half outside", screen, {1200, 500, 100, 100}).Add<Button>();
    AddBox("dialog", screen, {1100, 0, 142, 2688}).Add<Image>().catchesTouches = true;
    const std::pair<Vec2, const char*> taps[] = {
        {{430, 430}, "small"}, {{375, 430}, "small"}, {{430, 485}, "small"},  {{482, 430}, "neighbour"},
        {{360, 430}, "page"},  {{165, 130}, "sheet"}, {{1230, 550}, "dialog"}};
    for (const auto& [at, name] : taps) EXPECT_EQ(TopNodeAt(at)->Name(), name) << at.x << "," << at.y;
    small.tapped.Add(page, [this] { eventLog += "tapped"; });
    EXPECT_EQ(Swipe({{375, 430}}), "tapped");
}

TEST_F(InputTest, EventsGoToTheNearestNodeThatHandlesTheirKind) {
    Node& list = AddBox("list", screen, {0, 0, 1000, 1000});
    Node& row = AddBox("row", list, {0, 0, 1000, 200});
    Node& button = AddBox("button", row, {100, 50, 100, 100});
    RecordEvents(list, {"click", "start", "drag", "end"});
    RecordEvents(row, {"down", "up"});
    RecordEvents(button, {"click", "enter", "leave"});

    EXPECT_EQ(Swipe({{150, 100}}), "button.enter row.down row.up button.click button.leave ");
    EXPECT_EQ(Swipe({{150, 100}, {155, 100}}), "button.enter row.down row.up button.click button.leave ")
        << "a small movement still counts as a tap";
    EXPECT_EQ(Swipe({{150, 100}, {150, 160}, {150, 190}}),
              "button.enter row.down button.leave row.up list.start list.drag list.drag list.end ")
        << "the list starts to drag, and the button gets no click";
    EXPECT_EQ(Swipe({{500, 500}}), "list.click ");
}

TEST_F(InputTest, AFingerSlidesFromKeyToKey) {
    RecordEvents(AddBox("a", screen, {0, 0, 100, 100}), {"enter", "leave", "up", "click"});
    RecordEvents(AddBox("b", screen, {100, 0, 100, 100}), {"enter", "leave", "up", "click"});
    EXPECT_EQ(Swipe({{50, 50}, {150, 50}}), "a.enter a.leave b.enter a.up b.leave ");
}

TEST_F(InputTest, ADragMayBeginWithTheFirstMovement) {
    Node& tile = AddBox("tile", screen, {0, 0, 100, 100});
    RecordEvents(tile, {"start", "drag", "end", "click"});
    tile.Get<PointerEvents>()->down.Add(tile, [](PointerEvent& event) { event.hasDragThreshold = false; });
    EXPECT_EQ(Swipe({{50, 50}, {52, 51}}), "tile.start tile.drag tile.end ");
    EXPECT_EQ(last.movement, (Vec2{2, 1})) << "the last movement, from which a handler can compute inertia";
    EXPECT_EQ(last.pressPosition, (Vec2{50, 50}));
    EXPECT_EQ(input.LastEvent(0)->position, (Vec2{52, 51}));
}

TEST_F(InputTest, EachFingerHasItsOwnPointer) {
    Node& map = AddBox("map", screen, {0, 0, 1000, 1000});
    RecordEvents(map, {"down", "drag"});
    input.Press(0, {100, 100});
    input.Press(3, {200, 100});
    engine.Step();
    input.Move(3, {300, 150});
    engine.Step();
    EXPECT_EQ(TakeEvents(), "map.down map.down map.drag ");
    EXPECT_EQ(last.pointer, 3);
    ASSERT_EQ(input.Touches().size(), 2u);
    EXPECT_EQ(input.Touches()[0].phase, Touch::Resting);
    EXPECT_EQ(input.Touches()[1].phase, Touch::Moved);
    EXPECT_EQ(input.Touches()[1].movement, (Vec2{100, 50}));
    input.Release(0);
    engine.Step();
    EXPECT_EQ(input.Touches()[0].phase, Touch::Ended);
    EXPECT_TRUE(input.IsAnyPointerDown());
    input.Release(3);
    engine.Step();
    engine.Step();
    EXPECT_FALSE(input.IsAnyPointerDown());
    EXPECT_TRUE(input.Touches().empty());
}

TEST_F(InputTest, TouchesReachTheFrontmostNode) {
    Node& back = AddBox("back", screen, {0, 0, 200, 200});
    Node& veil = AddBox("veil", screen, {0, 0, 200, 200});
    Node& front = AddBox("front", veil, {100, 0, 200, 200});
    for (Node* node : {&back, &veil, &front}) RecordEvents(*node, {"click"});
    auto& group = veil.Add<OpacityGroup>();
    bool isDialogOpen = false;
    veil.Add<TouchFilter>().letsThrough = [&] { return isDialogOpen; };

    const struct {
        const char* name;
        std::function<void()> change;
        const char *at50, *at150, *at250;
    } cases[] = {
        {"initial state", [] {}, "veil", "front", "front"},
        {"clipped", [&] { veil.Add<ClipArea>(); }, "veil", "front", ""},
        {"not blocking", [&] { group.blocksTouches = false; }, "back", "back", ""},
        {"filtered", [&] { group.blocksTouches = true, isDialogOpen = true; }, "back", "back", ""},
        {"filter inactive", [&] { isDialogOpen = false; }, "veil", "front", ""},
        {"reordered", [&] { back.SetAsLastSibling(); }, "back", "back", ""},
        {"hidden", [&] { back.SetActive(false); }, "veil", "front", ""},
        {"separate canvas in a higher band",
         [&] {
             back.SetActive(true);
             back.SetAsFirstSibling();
             Canvas::SetBands({"UI", "Tutorial"});
             back.Add<Canvas>().band = "Tutorial";
         },
         "back", "back", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.change();
        const auto tapped = [this](float x) {
            const std::string result = Swipe({{x, 100}});
            return result.substr(0, result.find('.'));
        };
        EXPECT_EQ(tapped(50), c.at50);
        EXPECT_EQ(tapped(150), c.at150);
        EXPECT_EQ(tapped(250), c.at250);
    }
    EXPECT_EQ(NodesAt({150, 100}), (std::vector<Node*>{&back, &front, &veil}));
    EXPECT_EQ(NodesAt({150, 100}, &back), (std::vector<Node*>{&front, &veil}));
    Destroy(front);
    EXPECT_EQ(NodesAt({150, 100}), (std::vector<Node*>{&back, &veil})) << "a destroyed node gets no touches";
}

TEST_F(InputTest, IgnoresTapsForATime) {
    Node& map = AddBox("map", screen, {0, 0, 1000, 1000});
    RecordEvents(map, {"click", "start"});
    const auto press = [&](int finger) {
        input.Press(finger, {100, 100});
        engine.Step();
    };
    press(1);
    press(2);
    map.Get<PointerEvents>()->click.Add(map, [this](PointerEvent&) { input.IgnoreTaps(Seconds(.3)); });
    for (const int finger : {1, 2}) input.Release(finger);
    engine.Step();
    EXPECT_EQ(TakeEvents(), "map.click ") << "only the first tap counts";
    EXPECT_EQ(Swipe({{100, 100}}), "");
    press(0);
    engine.Step(Seconds(.3));
    input.Release(0);
    engine.Step();
    EXPECT_EQ(TakeEvents(), "") << "the press began while taps were ignored";
    EXPECT_EQ(Swipe({{100, 100}}), "") << "the second tap of a slow double tap";
    EXPECT_EQ(Swipe({{200, 100}}), "map.click ");
    for (const auto& [end, expected] : {std::pair(102.f, ""), {150.f, "map.start "}}) {
        input.IgnoreTaps(Seconds(.3));
        press(0);
        engine.Step(Seconds(.3));
        for (const float x : {101.f, end}) {
            input.Move(0, {x, 100});
            engine.Step();
        }
        input.Release(0);
        engine.Step();
        EXPECT_EQ(TakeEvents(), expected) << "a drag works, a small movement does not count as a tap";
    }
}

TEST_F(InputTest, HandlersMayDestroyTheirNode) {
    Node& tile = AddBox("tile", screen, {0, 0, 100, 100});
    RecordEvents(tile, {"start", "drag", "end"});
    tile.Get<PointerEvents>()->dragStart.Add(tile, [&](PointerEvent&) { DestroyNow(tile); });
    EXPECT_EQ(Swipe({{50, 50}, {50, 90}, {50, 95}}), "tile.start ");
}

TEST_F(InputTest, BackKeyIsSentOncePerPress) {
    int presses = 0;
    input.backPressed.Add(screen, [&] { ++presses; });
    input.PressKey(Key::Back);
    engine.Step();
    engine.Step();
    EXPECT_EQ(presses, 1);
}

TEST_F(InputTest, ScreenKeyboardReceivesTypedText) {
    const auto keyboard = ScreenKeyboard::Open({.text = "Grüße", .maxLength = 7});
    input.PressKey(Key::Left);
    input.PressKey(Key::Backspace);
    input.Type("ßtenX");
    engine.Step();
    EXPECT_EQ(keyboard->Text(), "Grüßtee") << "letters beyond the maximum length are dropped";
    EXPECT_TRUE(keyboard->IsOpen());
    input.PressKey(Key::Enter);
    input.Type("late");
    engine.Step();
    EXPECT_TRUE(keyboard->IsDone());
    EXPECT_FALSE(keyboard->IsOpen());
    EXPECT_EQ(keyboard->Text(), "Grüßtee");
    const auto next = ScreenKeyboard::Open({});
    keyboard->Close();
    EXPECT_TRUE(next->IsOpen()) << "closing the old keyboard does not close the new one";
}

} // namespace platform
