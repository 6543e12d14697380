#include "platform/motion/Move.h"
#include "platform/scene/Arrangers.h"
#include "platform/widgets/Dropdown.h"
#include "platform/widgets/Slider.h"
#include "platform/widgets/TextField.h"
#include "platform/widgets/Toggle.h"
#include "platform/widgets/WidgetTest.h"

namespace platform {

using namespace std::chrono_literals;

class ControlsTest : public WidgetTest {
protected:
    Node& widgetNode = AddBox("widget", screen, {100, 100, 400, 100});
    const Vec2 widgetCentre{300, 150}, outside{300, 600};
    std::string events;
};

TEST_F(ControlsTest, ButtonsReactOnlyWhileInteractable) {
    widgetNode.Add<Image>();
    auto& button = widgetNode.Add<Button>();
    Node& behind = AddBox("behind", screen, {0, 0, 1000, 1000});
    behind.SetAsFirstSibling();
    behind.Add<Button>().tapped.Add(behind, [this] { events += "behind "; });
    button.tapped.Add(widgetNode, [this] { events += "tapped "; });
    auto& group = screen.Add<OpacityGroup>();

    const struct {
        const char* name;
        std::function<void()> change;
        const char* events;
    } cases[] = {
        {"initial state", [] {}, "tapped "},
        {"not interactable", [&] { button.interactable = false; }, ""},
        {"interactable again", [&] { button.interactable = true; }, "tapped "},
        {"in a group that is not interactable", [&] { group.interactable = false; }, ""},
        {"in a disabled group", [&] { group.SetEnabled(false); }, "tapped "},
        {"disabled", [&] { button.SetEnabled(false); }, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.change();
        Tap(widgetCentre);
        EXPECT_EQ(std::exchange(events, {}), c.events);
    }
}

TEST_F(ControlsTest, AButtonShowsItsState) {
    auto& image = widgetNode.Add<Image>();
    image.SetColour({.5f, 1, 1, 1});
    Node& caption = Node::Create("caption", &widgetNode);
    auto& button = widgetNode.Add<Button>();
    button.pressedTint = {.5f, .5f, .5f, 1};
    button.disabledTint = {1, 1, 1, .5f};
    button.sinking = caption;
    button.sinkBy = 10;

    Press(widgetCentre);
    EXPECT_EQ(image.GetColour(), (Colour{.25f, .5f, .5f, 1}));
    EXPECT_EQ(caption.AnchoredPosition().y, -10);
    Node& copy = Copy(widgetNode, &screen);
    copy.SetAsFirstSibling();
    MoveTo(outside);
    EXPECT_EQ(image.GetColour(), (Colour{.5f, 1, 1, 1})) << "no pressed tint when the finger leaves the button";
    MoveTo(widgetCentre);
    EXPECT_EQ(caption.AnchoredPosition().y, -10);
    Release();
    engine.Step();
    EXPECT_EQ(caption.AnchoredPosition().y, 0);
    EXPECT_EQ(copy.Get<Image>()->GetColour(), (Colour{.5f, 1, 1, 1})) << "the copy of a pressed button is not pressed";
    EXPECT_EQ(copy.Find("caption")->AnchoredPosition().y, 0);
    button.interactable = false;
    engine.Step();
    EXPECT_EQ(image.GetColour(), (Colour{.5f, 1, 1, .5f}));
}

TEST_F(ControlsTest, TogglesChangeByTapsAndByCode) {
    auto& toggle = widgetNode.Add<Toggle>();
    toggle.onMark = Node::Create("mark", &widgetNode);
    toggle.onMark->SetActive(false);
    toggle.changed.Add(widgetNode, [this](bool isOn) { events += isOn ? "on " : "off "; });
    Tap(widgetCentre);
    EXPECT_TRUE(toggle.onMark->IsActive());
    toggle.SetIsOn(true);
    toggle.SetIsOn(false);
    EXPECT_EQ(events, "on off ");
    EXPECT_FALSE(toggle.onMark->IsActive());
}

TEST_F(ControlsTest, ASliderFollowsTheFinger) {
    auto& slider = widgetNode.Add<Slider>();
    slider.maxValue = 5;
    slider.wholeNumbers = true;
    slider.handle = Node::Create("handle", &widgetNode);
    slider.changed.Add(widgetNode, [this](float value) { events += fmt::format("{} ", value); });
    Press({110, 150});
    MoveTo({350, 150});
    MoveTo({900, 900});
    Release();
    EXPECT_EQ(events, "3 5 ");
    EXPECT_FLOAT_EQ(slider.handle->AnchorMin().x, 1);
    slider.interactable = false;
    Tap({110, 150});
    EXPECT_EQ(slider.Value(), 5);
}

TEST_F(ControlsTest, TapsPlaceTheCaretAndTabSelectsTheNextField) {
    std::array<TextField*, 2> fields;
    for (int i = 0; i < 2; ++i) {
        Node& node = AddBox("field", screen, {100, 100 + 200.f * float(i), 800, 100});
        fields[i] = &node.Add<TextField>();
        fields[i]->label = node.Add<Text>();
        fields[i]->label->SetAlign(TextAlign::Left);
    }
    const auto type = [this](const char* text) {
        input.Type(text);
        engine.Step();
    };
    fields[0]->SetText("tea time");
    Tap({102, 150});
    type("a ");
    Tap({890, 150});
    type("!");
    EXPECT_EQ(fields[0]->GetText(), "a tea time!");
    EXPECT_EQ(fields[0]->SelectedText(), "");
    type("\t");
    type("b");
    type("\t");
    EXPECT_EQ(fields[1]->GetText(), "b");
    input.PressKey(Key::SelectAll);
    engine.Step();
    EXPECT_EQ(fields[0]->SelectedText(), "a tea time!");
    fields[0]->isPassword = true;
    EXPECT_EQ(fields[0]->SelectedText(), "") << "passwords cannot be copied";
}

TEST_F(ControlsTest, TextFieldsReceiveTextWhileFocused) {
    auto& field = widgetNode.Add<TextField>();
    field.label = widgetNode.Add<Text>();
    field.placeholder = Node::Create("placeholder", &widgetNode);
    field.maxLength = 5;
    field.focusGained.Add(widgetNode, [this] { events += "focus "; });
    field.changed.Add(widgetNode, [this](const std::string& text) { events += text + " "; });
    field.submitted.Add(widgetNode, [this](const std::string& text) { events += "submit:" + text + " "; });
    field.editingEnded.Add(widgetNode, [this](const std::string& text) { events += "end:" + text + " "; });
    const auto type = [this](const char* text) {
        input.Type(text);
        engine.Step();
    };

    type("lost");
    EXPECT_TRUE(field.placeholder->IsActive());
    Tap(widgetCentre);
    type("<b>é");
    type("toolong");
    EXPECT_FALSE(field.placeholder->IsActive());
    input.PressKey(Key::Backspace);
    input.PressKey(Key::Enter);
    engine.Step();
    EXPECT_EQ(std::exchange(events, {}), "focus <b>é <b>ét <b>é submit:<b>é end:<b>é ");
    EXPECT_EQ(field.label->Layout().Characters().front().code, U'<') << "typed text has no tags";
    type("lost");

    Tap(widgetCentre);
    Tap(outside);
    type("lost");
    EXPECT_EQ(events, "focus end:<b>é ");
    field.isPassword = true;
    field.SetText("abc");
    EXPECT_EQ(field.label->GetText(), "•••");
}

TEST_F(ControlsTest, TypingReplacesTheSelection) {
    auto& field = widgetNode.Add<TextField>();
    field.label = widgetNode.Add<Text>();
    field.SetText("Player1005");
    Tap(widgetCentre);
    input.PressKey(Key::SelectAll);
    input.Type("Anna");
    input.Type("!");
    engine.Step();
    EXPECT_EQ(field.GetText(), "Anna!");
    for (const Key key : {Key::Backspace, Key::Delete}) {
        field.SetText("Anna");
        input.PressKey(Key::SelectAll);
        input.PressKey(key);
        engine.Step();
        EXPECT_EQ(field.GetText(), "");
    }
}

TEST_F(ControlsTest, KeysWriteAndDeleteAtTheCaret) {
    auto& field = widgetNode.Add<TextField>();
    field.changed.Add(widgetNode, [this](const std::string& text) { events = text; });
    const auto press = [&](std::initializer_list<Key> keys) {
        for (const Key key : keys) input.PressKey(key);
        engine.Step();
        return events;
    };
    field.Focus();
    input.Type("tea\ntime");
    EXPECT_EQ(press({Key::NewLine}), "tea time") << "a single-line field drops line breaks";
    field.isMultiline = true;
    EXPECT_EQ(press({Key::Home, Key::Backspace, Key::Right, Key::Right, Key::NewLine, Key::Delete}), "te\n time");
    EXPECT_EQ(press({Key::End, Key::Left, Key::Backspace}), "te\n tie");
}

TEST_F(ControlsTest, LongLinesScrollWithTheCaret) {
    auto& field = widgetNode.Add<TextField>();
    field.label = Node::Create("label", &widgetNode).Add<Text>();
    field.label->node->Stretch();
    TextStyle style;
    style.wrap = false;
    style.align = TextAlign::Left;
    field.label->SetStyle(style);
    Tap(widgetCentre);
    const auto expectVisibleCaret = [&](const char* when) {
        engine.Step();
        const Rect caret = widgetNode.BoundsOf(*widgetNode.Find("caret")), bounds = widgetNode.LocalRect();
        EXPECT_TRUE(caret.Centre().x >= bounds.x - 1 && caret.Centre().x <= bounds.Right() + 1) << when;
    };
    input.Type("a line that is much longer than its field");
    expectVisibleCaret("typed");
    EXPECT_LT(field.label->node->AnchoredPosition().x, 0);
    for (int i = 0; i < 25; ++i) input.PressKey(Key::Left);
    expectVisibleCaret("after moving left");
    input.PressKey(Key::Home);
    expectVisibleCaret("at the beginning");
    input.PressKey(Key::End);
    expectVisibleCaret("at the end");
    Tap(outside);
    engine.Step();
    EXPECT_EQ(field.label->node->AnchoredPosition().x, 0) << "without focus, the field shows the start of the text";
}

TEST_F(ControlsTest, TheCaretStandsBehindTheLastWord) {
    auto& field = widgetNode.Add<TextField>();
    field.label = widgetNode.Add<Text>();
    Tap(widgetCentre);
    input.Type("WWW");
    engine.Step();
    Node* caret = widgetNode.Find("caret");
    ASSERT_TRUE(caret && caret->IsActive());
    const auto x = [&] { return widgetNode.BoundsOf(*caret).Centre().x; };
    const float end = x();
    EXPECT_GT(end, 20) << "the caret is to the right of the middle";
    input.PressKey(Key::Home);
    engine.Step();
    EXPECT_NEAR(x(), -end, 1) << "the text is centred";
}

TEST_F(ControlsTest, ADropdownOffersItsOptions) {
    widgetNode.SetActive(false);
    Node& page = AddBox("page", screen, {0, 0, 1000, 1000});
    page.SetAsFirstSibling();
    page.Add<Image>().catchesTouches = true;
    auto& dropdown = widgetNode.Add<Dropdown>();
    dropdown.caption = widgetNode.Add<Text>();
    Node& list = AddBox("list", screen, {100, 300, 400, 300});
    list.Add<Column>();
    Node& item = Node::Create("item", &list);
    item.Add<Text>();
    item.Add<LayoutItem>().preferred = {400, 100};
    dropdown.list = list;
    dropdown.item = item.Add<Button>();
    dropdown.changed.Add(widgetNode, [this](int index) { events += std::to_string(index) + " "; });
    dropdown.options = {"tea", "coffee", "cocoa"};
    widgetNode.SetActive(true);
    engine.Step();
    EXPECT_EQ(dropdown.caption->GetText(), "tea");

    Tap(widgetCentre);
    EXPECT_TRUE(dropdown.IsOpen());
    Tap({300, 350});
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.caption->GetText(), "cocoa");
    Tap(widgetCentre);
    EXPECT_EQ(list.ChildCount(), 4) << "no duplicate items after reopening";
    Tap({900, 900});
    EXPECT_FALSE(dropdown.IsOpen()) << "a touch elsewhere closes it";
    dropdown.SetIndex(1);
    EXPECT_EQ(events, "2 1 ");
}

} // namespace platform
