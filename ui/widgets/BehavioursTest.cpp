#include "platform/core/Log.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Image.h"
#include "platform/input/RecentInput.h"
#include "platform/motion/Move.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/Bouncer.h"
#include "ui/widgets/ButtonTextContrast.h"
#include "ui/widgets/CheerOverlay.h"
#include "ui/widgets/ErrorBanner.h"
#include "ui/widgets/GameWidgetTest.h"
#include "ui/widgets/Jiggler.h"
#include "ui/widgets/RotateComponent.h"
#include "ui/widgets/ShakeableUI.h"
#include "ui/widgets/TextLabel.h"
#include "ui/widgets/ToggleGrayscale.h"
#include "ui/widgets/Tooltip.h"

namespace client {

using namespace std::chrono_literals;

/// Tests small components that move, fade or colour their node.
class BehavioursTest : public GameWidgetTest {};

TEST_F(BehavioursTest, BouncerMovesToTargetAndBack) {
    platform::RecordInput(); // the animation pauses when there has been no input for a while
    auto& bouncer = Build<Bouncer>(R"(<Bouncer Duration=".5" size="10x10" at="centre" move="100,0" Target="there"
        ToEase="linear" BackEase="linear"><Node node="there" size="1x1" at="centre" move="0,200"/></Bouncer>)");
    const platform::Node& node = *bouncer.node;
    bouncer.Play();
    AdvanceTime(500ms);
    EXPECT_EQ(node.AnchoredPosition(), (platform::Vec2{100, 200}));
    AdvanceTime(250ms);
    EXPECT_FLOAT_EQ(node.AnchoredPosition().y, 100);
    bouncer.Play(); // a second call must not restart the animation
    AdvanceTime(250ms);
    EXPECT_NEAR(node.AnchoredPosition().y, 0, .01);
    AdvanceTime(250ms);
    EXPECT_TRUE(bouncer.IsPlaying());
    bouncer.Stop();
    EXPECT_EQ(node.AnchoredPosition(), (platform::Vec2{100, 0}));

    auto& listCell = Build<Bouncer>(R"(<Bouncer Duration=".5" AutoPlay="true" size="10x10" at="centre" Target="there">
        <Node node="there" size="1x1" at="centre" move="0,200"/></Bouncer>)");
    AdvanceTime(200ms);
    platform::StopTweensWithin(*listCell.node); // lists do this with cells that scroll out of view
    listCell.node->SetActive(false);
    AdvanceTime(2s);
    listCell.node->SetActive(true);
    AdvanceTime(300ms);
    EXPECT_GT(listCell.node->AnchoredPosition().y, 150);

    const platform::LogRecorder log;
    auto& withoutTarget = Build<Bouncer>(R"(<Bouncer Duration=".5"/>)");
    withoutTarget.Play();
    EXPECT_FALSE(withoutTarget.IsPlaying());
    EXPECT_EQ(log.Count("bouncer had no target to bounce to"), 1);
}

TEST_F(BehavioursTest, ShakingKeepsPosition) {
    auto& shaken = Build<ShakeableUI>(
        R"(<ShakeableUI ShakeDur=".5" ShakeStr="30" at="top left" size="10x10" with="Button" tap="BeginShake"/>)");
    const platform::Vec2 position = shaken.node->AnchoredPosition();
    shaken.BeginShake();
    AdvanceTime(250ms);
    EXPECT_NE(shaken.node->AnchoredPosition(), position);
    shaken.BeginShake();
    AdvanceTime(600ms);
    EXPECT_EQ(shaken.node->AnchoredPosition(), position);
}

TEST_F(BehavioursTest, JigglerWaitsForDelay) {
    auto& jiggler = Build<Jiggler>(R"(<Jiggler Delay="3" JiggleDuration="1" RotateAmount="8" BackAndForth="bell">
        <Node node="bell"/></Jiggler>)");
    const platform::Node& bell = *jiggler.node->Find("bell");
    AdvanceTime(2900ms);
    EXPECT_EQ(bell.Angle(), 0);
    AdvanceTime(300ms);
    EXPECT_NE(bell.Angle(), 0);
    AdvanceTime(1100ms);
    EXPECT_NEAR(std::remainder(bell.Angle(), 360.f), 0, .01);
}

TEST_F(BehavioursTest, FitParentScalerFitsNodeIntoParent) {
    struct {
        const char *parent, *attributes;
        float scale;
    } cases[] = {{"100x100", "", .5f},
                 {"100x100", R"(shrink="false")", 1},
                 {"400x400", "", 2},
                 {"400x400", R"(expand="false")", 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.parent, c.attributes));
        auto& parent = Build<platform::OpacityGroup>(fmt::format(R"(<OpacityGroup at="centre" size="{}">
            <FitParentScaler node="fitted" at="centre" size="200x100" {}/></OpacityGroup>)",
                                                                 c.parent, c.attributes));
        engine.Step();
        EXPECT_FLOAT_EQ(parent.node->Find("fitted")->Scale().x, c.scale);
    }
}

TEST_F(BehavioursTest, TooltipReplacesTextWhileShown) {
    auto& tip = Build<Tooltip>(R"(<Tooltip off="" with="OpacityGroup" TooltipCanvasGroup="Tooltip">
        <Text name="TooltipText"/></Tooltip>)");
    const auto first = tip.ShowAsync("one");
    AdvanceTime(500ms);
    EXPECT_TRUE(tip.node->IsActive());
    EXPECT_EQ(tip.node->Get<platform::OpacityGroup>()->opacity, 1);
    EXPECT_TRUE(tip.ShowAsync("two").IsReady());
    EXPECT_EQ(TextOf(*tip.node, "TooltipText"), "two");
    AdvanceTime(1200ms);
    EXPECT_FALSE(first.IsReady());
    AdvanceTime(100ms);
    EXPECT_TRUE(first.IsReady());
    EXPECT_FALSE(tip.node->IsActive());

    tip.Show("three");
    AdvanceTime(500ms);
    tip.Hide();
    tip.Show("four");
    EXPECT_FALSE(tip.node->IsActive()) << "the time of the previous tooltip has not ended yet";
    AdvanceTime(1500ms);
    tip.Show("five");
    EXPECT_TRUE(tip.node->IsActive());
}

TEST_F(BehavioursTest, CheerOverlayHidesAfterAnimation) {
    auto& cheer = Build<CheerOverlay>(R"(<CheerOverlay with="Button" tap="OnTapped">
        <OpacityGroup name="container"><AnimatedTextLabel name="celebrationText"/>
        <AnimatedTextLabel name="subText"/></OpacityGroup></CheerOverlay>)");
    const platform::Node& cover = *cheer.node->Find("container");
    const auto shown = cheer.Show("Brilliant!");
    AdvanceTime(1s);
    EXPECT_TRUE(cover.IsActive());
    AdvanceTime(3s);
    EXPECT_TRUE(shown.IsReady());
    EXPECT_FALSE(cover.IsActive());
}

TEST_F(BehavioursTest, ToggleGrayscaleRestoresColours) {
    auto& grey = Build<ToggleGrayscale>(R"(<ToggleGrayscale>
        <Image name="Images"/><Image name="TintImages" colour="@coral"/><GameButton name="Buttons"/>
    </ToggleGrayscale>)");
    const auto& tinted = *grey.node->Find("TintImages")->Get<platform::Image>();
    const auto coral = tinted.GetColour();
    grey.Enable();
    grey.Enable();
    EXPECT_TRUE(grey.node->Find("Images")->Get<platform::Image>()->grey);
    EXPECT_FALSE(grey.node->Find("Buttons")->Get<GameButton>()->IsInteractable());
    EXPECT_EQ(tinted.GetColour().ToHex(), "585858");
    grey.Disable();
    EXPECT_FALSE(grey.node->Find("Images")->Get<platform::Image>()->grey);
    EXPECT_TRUE(grey.node->Find("Buttons")->Get<GameButton>()->IsInteractable());
    EXPECT_EQ(tinted.GetColour(), coral);
}

TEST_F(BehavioursTest, DisabledButtonDarkensItsTexts) {
    auto& button = Build<GameButton>(
        R"(<Button with="ButtonTextContrast" textWhenOff="@softInk"><Text node="caption" colour="white"/>
        <Image colour="@red"><Text node="badge" colour="white"/></Image></Button>)");
    const auto colourOf = [&](std::string_view text) {
        engine.Step();
        return button.node->Find(text)->Get<platform::Text>()->GetColour().ToHex();
    };
    const std::string white = colourOf("caption");
    button.interactable = false;
    EXPECT_EQ(colourOf("caption"), "5B6B86");
    EXPECT_EQ(colourOf("badge"), white) << "text on another background keeps its colour";
    button.interactable = true;
    EXPECT_EQ(colourOf("caption"), white);

    button.node->Get<ButtonTextContrast>()->textWhenOn = platform::black; // a dark text, as on a light button
    EXPECT_EQ(colourOf("caption"), "000000");
    EXPECT_EQ(colourOf("badge"), white);
    button.interactable = false;
    EXPECT_EQ(colourOf("caption"), "5B6B86");
    button.interactable = true;
    EXPECT_EQ(colourOf("caption"), "000000");
}

TEST_F(BehavioursTest, ErrorBannerRestartsAnimation) {
    auto& banner = Build<ErrorBanner>(
        R"(<ErrorBanner off="" at="top" size="600x100" move="0,-50" with="OpacityGroup" ContainingCanvas="ErrorBanner"/>)");
    const platform::Vec2 restPosition = banner.node->AnchoredPosition();
    banner.Display();
    EXPECT_FLOAT_EQ(banner.node->AnchoredPosition().y, restPosition.y + 500);
    AdvanceTime(1s);
    EXPECT_EQ(banner.node->AnchoredPosition(), restPosition);
    banner.Display();
    AdvanceTime(2s);
    EXPECT_TRUE(banner.node->IsActive());
    AdvanceTime(200ms);
    EXPECT_FALSE(banner.node->IsActive());
}

TEST_F(BehavioursTest, RotateComponentRotatesUntilStopped) {
    auto& rays = Build<RotateComponent>(R"(<RotateComponent PlayAutomatically="true"/>)");
    AdvanceTime(1s);
    EXPECT_NEAR(rays.node->Angle(), 270, .1) << "one clockwise turn takes four seconds";
    rays.Play();
    rays.Stop();
    const float angle = rays.node->Angle();
    AdvanceTime(1s);
    EXPECT_EQ(rays.node->Angle(), angle);
}

TEST_F(BehavioursTest, LinkOpenerOpensTappedLink) {
    Build<TextLabel>(
        R"(<Text with="LinkOpener" text="&lt;link=https://tarnwick.example/help&gt;HELP HELP HELP HELP&lt;/link&gt;" fontSize="120"/>)");
    platform::Devices::Use({});
    Tap({621, 1344});
    const auto opened = platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl");
    ASSERT_EQ(opened.size(), 1u);
}

} // namespace client
