#include "platform/draw/FadingEdges.h"
#include "platform/draw/Image.h"
#include "platform/draw/NodeTransition.h"
#include "platform/draw/Text.h"
#include "platform/draw/Window.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

/// Tests drawing on a screen of 200 x 200 points. In the node `area`, one layout unit is one point.
class PainterTest : public testing::Test {
protected:
    static constexpr Colour red{1, 0, 0, 1}, blue{0, 0, 1, 1};

    PainterTest() {
        canvas.Add<Canvas>();
        area.SetSize({designWidth, designWidth});
        area.SetScale(designWidth / 200);
        area.SetSize({200, 200});
    }
    Node& AddBox(Node& parent, Rect bounds, const Colour& colour) {
        Node& node = Node::Create("box", &parent);
        node.SetAnchors({0, 0}, {0, 0});
        node.SetPivot({0, 0});
        node.SetAnchoredPosition(bounds.Position());
        node.SetSize(bounds.Size());
        node.Add<Image>().SetColour(colour);
        return node;
    }
    /// Returns the colour at this point, counted from the lower left.
    std::string ColourAt(float x, float y) {
        engine.Step();
        return TakePicture()->At(int(x), int(199 - y)).ToHex();
    }

    Engine engine{{.screen = {200, 200}}};
    Node& canvas = Node::Create("canvas");
    Node& area = Node::Create("area", &canvas);
};

TEST_F(PainterTest, DrawsUpwardsAndLaterSiblingsAbove) {
    AddBox(area, {10, 10, 50, 100}, red);
    AddBox(area, {40, 10, 50, 20}, blue);
    EXPECT_EQ(ColourAt(15, 105), "FF0000");
    EXPECT_EQ(ColourAt(15, 115), "000000");
    EXPECT_EQ(ColourAt(50, 15), "0000FF");
}

TEST_F(PainterTest, TransitionsScaleNodesAndSnapshotsOutliveThem) {
    EXPECT_FALSE(NodeSnapshot::Create(area, area)) << "no snapshot before the first frame";
    Node& box = AddBox(area, {100, 100, 80, 80}, red);
    auto& transition = box.Add<NodeTransition>();
    transition.centre = engine.ScreenToWorld({100, 100});
    transition.scale = .5f;
    transition.opacity = 0;
    EXPECT_EQ(ColourAt(110, 110), "000000");
    transition.opacity = 1;
    EXPECT_EQ(ColourAt(110, 110), "FF0000");
    EXPECT_EQ(ColourAt(160, 160), "000000");
    EXPECT_EQ(engine.WorldToScreen(box.WorldCorners()[2]), Vec2(180, 180))
        << "the transition does not change the node's layout";

    box.Add<ClipArea>();
    AddBox(box, {40, 40, 80, 80}, blue); // extends beyond the box
    Node& image = *NodeSnapshot::Create(box, box);
    DestroyNow(box);
    EXPECT_EQ(ColourAt(110, 110), "FF0000");
    EXPECT_EQ(ColourAt(130, 130), "0000FF");
    EXPECT_EQ(ColourAt(150, 150), "000000") << "the snapshot keeps the clipping";
    Destroy(image);
    EXPECT_EQ(ColourAt(110, 110), "000000");
}

TEST_F(PainterTest, OpacityGroupsAndClipAreasApplyToDescendants) {
    Node& outer = AddBox(area, {0, 0, 100, 100}, white);
    outer.Add<ClipArea>();
    Node& inner = AddBox(outer, {50, 50, 100, 100}, white);
    outer.Add<OpacityGroup>().opacity = .5f;
    inner.Add<OpacityGroup>().opacity = 0;
    EXPECT_EQ(ColourAt(75, 75), "808080") << "a group also fades its own node; the inner one is transparent";
    inner.Get<OpacityGroup>()->opacity = 1;
    EXPECT_EQ(ColourAt(75, 75), "BFBFBF");
    EXPECT_EQ(ColourAt(120, 120), "000000") << "clipped";
    AddBox(area, {110, 0, 50, 50}, red);
    EXPECT_EQ(ColourAt(120, 20), "FF0000") << "nodes outside the clip area are not clipped";
}

TEST_F(PainterTest, ContentFadesTowardsEdgesThatHideMoreOfIt) {
    Node& viewport = AddBox(area, {0, 50, 100, 100}, Colour{0, 0, 0, 1});
    Node& content =
        AddBox(viewport, {0, -50, 100, 150}, white); // reaches the upper edge, and extends below the lower one
    viewport.Add<ClipArea>();
    viewport.Add<FadingEdges>().content = &content;
    EXPECT_EQ(ColourAt(50, 148), "FFFFFF");
    EXPECT_EQ(ColourAt(50, 90), "FFFFFF");
    const std::string nearby = ColourAt(50, 56), atTheEdge = ColourAt(50, 51);
    EXPECT_LT(nearby, "FFFFFF");
    EXPECT_LT(atTheEdge, nearby);
    EXPECT_EQ(ColourAt(50, 48), "000000");

    // The strip has fading edges of its own. They must not fade it a second time where the viewport cuts it off.
    Node& strip = AddBox(content, {0, 0, 100, 150}, white);
    strip.Add<ClipArea>();
    strip.Add<FadingEdges>().content = &AddBox(strip, {0, 0, 100, 150}, white);
    content.Get<Image>()->SetEnabled(false);
    strip.Get<Image>()->SetEnabled(false);
    EXPECT_EQ(ColourAt(50, 56), nearby);
}

TEST_F(PainterTest, FadedPicturesHaveNoSeams) {
    Node& viewport = AddBox(area, {0, 50, 100, 100}, Colour{0, 0, 0, 1});
    Node& content = AddBox(viewport, {0, -100, 100, 200}, transparent);
    viewport.Add<ClipArea>();
    viewport.Add<FadingEdges>().content = &content;
    for (const int height : {22, 23, 29}) {
        auto& image = *AddBox(content, {0, 90, 50, float(height)}, white).Get<Image>();
        image.sprite = Sprite(std::make_shared<Texture>(50, height, Colour{0, 0, 0, 1}));
        for (float y = 90; y < 130; ++y) {
            image.node->SetAnchoredPosition({0, y});
            engine.Step();
            const auto picture = TakePicture();
            const std::set<std::uint32_t> colours(picture->Pixels().begin(), picture->Pixels().end());
            EXPECT_EQ(colours.size(), 1u) << height << " rows at " << y;
        }
        image.SetEnabled(false);
    }
}

TEST_F(PainterTest, BandsLiftNestedCanvasesAboveLaterOnes) {
    Canvas::SetBands({"Low", "High"});
    Node& lifted = AddBox(area, {0, 0, 50, 50}, red);
    AddBox(area, {0, 0, 50, 50}, blue);
    EXPECT_EQ(ColourAt(25, 25), "0000FF");
    lifted.Add<Canvas>().band = "High";
    EXPECT_EQ(ColourAt(25, 25), "FF0000");
    Canvas::SetBands({});
}

TEST_F(PainterTest, StretchedSpritesKeepTheirEdges) {
    const auto framed = Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30"
        data-borders="10"><rect width="30" height="30" fill="#00f"/>
        <rect x="10" y="10" width="10" height="10" fill="#f00"/></svg>)");
    auto& image = *AddBox(area, {0, 0, 150, 90}, white).Get<Image>();
    image.sprite = Sprite(*framed);
    EXPECT_EQ(ColourAt(5, 45), "0000FF");
    EXPECT_EQ(ColourAt(14, 45), "FF0000");
    EXPECT_EQ(ColourAt(135, 75), "FF0000");
    EXPECT_EQ(ColourAt(145, 85), "0000FF");
}

TEST_F(PainterTest, OverhangsExtendBeyondTheBoxAndScaleWithIt) {
    const auto pill = Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="60" height="30"
        data-borders="10,10,10,20" data-overhang="0,0,0,10"><rect width="60" height="20" fill="#f00"/>
        <rect y="20" width="60" height="10" fill="#00f"/></svg>)");
    auto& image = *AddBox(area, {50, 50, 100, 20}, white).Get<Image>();
    image.sprite = Sprite(*pill);
    for (const float height : {20.f, 40.f, 10.f}) {
        SCOPED_TRACE(height);
        image.node->SetSize({100, height});
        EXPECT_EQ(ColourAt(100, 52), "FF0000");
        EXPECT_EQ(ColourAt(100, 50 + height - 2), "FF0000");
        EXPECT_EQ(ColourAt(100, 48), "0000FF");
        EXPECT_EQ(ColourAt(100, 50 - height / 2 - 3), "000000") << "the shadow scales with the height";
    }
}

TEST_F(PainterTest, TallPillsAreStraightBetweenRoundEnds) {
    auto& image = *AddBox(area, {50, 50, 60, 140}, white).Get<Image>();
    for (const char* height : {"40", "48"}) { // the first has no middle to stretch
        image.sprite = Sprite(*Texture::FromSvg(fmt::format(
            R"(<svg xmlns="http://www.w3.org/2000/svg" width="48" height="{0}" data-borders="20"><rect width="48"
            height="{0}" rx="20" fill="#fff"/></svg>)",
            height)));
        for (const int width : {8, 14, 31, 60}) {
            SCOPED_TRACE(fmt::format("{} high, {} wide", height, width));
            image.node->SetSize({float(width), 140});
            engine.Step();
            const auto picture = TakePicture();
            const int end = width / 2 + 2; // height of the round part at each end, plus 2 pixels
            for (int y = 10 + end; y < 150 - end; ++y)
                for (const int x : {52, 50 + width / 2, 47 + width})
                    ASSERT_EQ(picture->At(x, y).ToHex(), "FFFFFF") << x << ", " << y;
            EXPECT_LT(picture->At(50, 10).ToHex(), "202020") << "the corner is round";
        }
    }
}

TEST_F(PainterTest, ScaledPicturesHaveNoDarkRimBesideFaintPixels) {
    auto pixels = std::make_shared<Bitmap>(20, 1);
    std::ranges::fill(pixels->Edit().first(10), ToPixel(white));
    std::ranges::fill(pixels->Edit().last(10), ToPixel(Colour{0, 0, 0, .1f}));
    AddBox(area, {0, 0, 200, 100}, white);
    AddBox(area, {0, 0, 150, 100}, white).Get<Image>()->sprite = Sprite(std::make_shared<Texture>(pixels));
    engine.Step();
    const auto picture = TakePicture();
    EXPECT_LT(picture->At(140, 150).ToHex(), "F0F0F0");
    for (int x = 0; x < 150; ++x) EXPECT_GE(picture->At(x, 150).ToHex(), "E4E4E4") << x;
}

TEST_F(PainterTest, TurnedPicturesHaveSmoothEdgesAndNoSeams) {
    Node& node = AddBox(area, {60, 40, 80, 80}, white);
    node.Get<Image>()->sprite = Sprite(*Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="30"
        height="30" data-borders="10"><rect width="30" height="30" fill="#fff"/></svg>)"));
    node.SetAngle(20);
    engine.Step();
    const auto picture = TakePicture();
    const std::set<std::uint32_t> colours(picture->Pixels().begin(), picture->Pixels().end());
    EXPECT_GT(colours.size(), 6u) << "the edges are anti-aliased";
    for (int x = 50; x < 115; ++x)
        EXPECT_EQ(picture->At(x, 99).ToHex(), "FFFFFF") << "no gaps between the nine slices, at x = " << x;
}

TEST_F(PainterTest, FillAmountShowsAPartOfThePicture) {
    auto& image = *AddBox(area, {0, 0, 100, 100}, red).Get<Image>();
    struct {
        FillDirection direction;
        float amount;
        Vec2 shown, hidden;
    } cases[] = {{FillDirection::Right, .3f, {25, 50}, {35, 50}},
                 {FillDirection::Left, .3f, {75, 50}, {65, 50}},
                 {FillDirection::Up, .3f, {50, 25}, {50, 35}},
                 {FillDirection::Down, .3f, {50, 75}, {50, 65}},
                 {FillDirection::Clockwise, .25f, {80, 60}, {80, 40}},
                 {FillDirection::CounterClockwise, .25f, {20, 60}, {20, 40}},
                 {FillDirection::Clockwise, .9f, {20, 40}, {40, 95}}};
    for (const auto& c : cases) {
        image.fillDirection = c.direction;
        image.fillAmount = c.amount;
        EXPECT_EQ(ColourAt(c.shown.x, c.shown.y), "FF0000") << int(c.direction);
        EXPECT_EQ(ColourAt(c.hidden.x, c.hidden.y), "000000") << int(c.direction);
    }
}

TEST_F(PainterTest, TexturesRepeatBeyondTheirEdges) {
    auto pixels = std::make_shared<Bitmap>(2, 2); // red above blue
    std::ranges::fill(pixels->Edit().first(2), ToPixel(red));
    std::ranges::fill(pixels->Edit().last(2), ToPixel(blue));
    Node& node = Node::Create("backdrop", &area);
    node.Stretch();
    auto& image = node.Add<TextureImage>();
    image.texture = std::make_shared<Texture>(pixels);
    EXPECT_EQ(ColourAt(100, 190), "FF0000");
    image.partPosition.y = .5f; // moves the picture down by half its height, so that red is below blue
    EXPECT_EQ(ColourAt(100, 10), "FF0000");
    EXPECT_EQ(ColourAt(100, 190), "0000FF");
}

TEST_F(PainterTest, TextsAreDrawnInTheirColours) {
    Node& node = AddBox(area, {0, 0, 200, 100}, white);
    Node& label = Node::Create("label", &node);
    label.Stretch();
    Text& text = label.Add<Text>();
    text.SetText("I");
    text.SetFontSize(90);
    text.SetColour(red);
    EXPECT_EQ(ColourAt(100, 50), "FF0000");
    text.SetText("<color=#0000FF>I</color>");
    EXPECT_EQ(ColourAt(100, 50), "0000FF");
    EXPECT_EQ(ColourAt(20, 50), "FFFFFF");
}

TEST(WindowPlaceTest, WindowReopensWhollyOnOneDisplay) {
    const Rect large{0, 0, 2560, 1400}, small{0, 0, 1366, 700}, second{2560, 0, 1920, 1040};
    const struct {
        const char* name;
        Rect last;
        std::vector<Rect> displays;
        std::optional<Rect> expected;
    } cases[] = {{"same position", {900, 100, 600, 1300}, {large}, Rect{900, 100, 600, 1300}},
                 {"on the second display", {3000, 40, 450, 1000}, {large, second}, Rect{3000, 40, 450, 1000}},
                 {"the second display is disconnected", {3000, 40, 450, 1000}, {large}, {}},
                 {"the display is smaller than the window", {100, 50, 600, 1300}, {small}, {}},
                 {"partly below the edge", {100, 300, 300, 650}, {small}, Rect{100, 50, 300, 650}}};
    for (const auto& c : cases) EXPECT_EQ(FindReopenBounds(c.last, c.displays), c.expected) << c.name;
}

} // namespace
