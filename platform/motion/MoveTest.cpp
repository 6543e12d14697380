#include "platform/motion/Move.h"
#include "platform/core/Log.h"
#include "platform/core/Random.h"
#include "platform/motion/AnimationPlayer.h"
#include "platform/motion/TweenSequence.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

class MoveTest : public testing::Test {
protected:
    Engine engine;
    Node& node = Node::Create("node");
};

TEST_F(MoveTest, RotateToTurnsTheShorterWay) {
    node.SetAngle(350);
    RotateTo(node, 20, {1s, Ease::Linear});
    engine.Step(500ms);
    EXPECT_NEAR(node.Angle(), 5, 1e-3);
    engine.Step(500ms);
    EXPECT_NEAR(node.Angle(), 20, 1e-3);
    RotateBy(node, -720, {1s, Ease::Linear});
    engine.Step(125ms);
    EXPECT_NEAR(node.Angle(), 290, 1e-3);
}

TEST_F(MoveTest, TheAxesMoveIndependently) {
    MoveXTo(node, 100, {1s, Ease::Linear});
    MoveYTo(node, 40, {2s, Ease::Linear});
    engine.Step(1s);
    EXPECT_EQ(node.AnchoredPosition(), (Vec2{100, 20}));
}

TEST_F(MoveTest, RotationAboutZLeavesTheOtherAxesAlone) {
    RotateTo(node, Vec3{0, 90, 0}, {1s, Ease::Linear});
    RotateTo(node, 10, {2s, Ease::Linear});
    engine.Step(1s);
    EXPECT_NEAR(node.Rotation().y, 90, 1e-3);
    engine.Step(1s);
    EXPECT_EQ(node.Rotation(), (Vec3{0, 90, 10}));
}

TEST_F(MoveTest, PunchesAndShakesEndWhereTheyBegan) {
    CosmeticRandom().seed(7);
    const struct {
        const char* name;
        std::function<void()> start;
        std::function<float()> offset;
        float min, max;
    } cases[] = {
        {"elastic push", [&] { PunchScale(node, {.5f, .5f}, 1s, {6, 1}); }, [&] { return node.Scale().x - 1; }, -.5f,
         .5f},
        {"stiff push", [&] { PunchScale(node, {.5f, .5f}, 1s, {6, 0}); }, [&] { return node.Scale().x - 1; }, 0, .5f},
        {"elasticity above its maximum", [&] { PunchAngle(node, 30, 1s, {4, 10}); },
         [&] { return std::remainder(node.Angle(), 360.f); }, -30, 30},
        {"shake", [&] { Shake(node, 20, 1s, 12); }, [&] { return node.AnchoredPosition().x; }, -20, 20},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Vec2 position = node.AnchoredPosition();
        c.start();
        float min = 0, max = 0;
        for (int i = 0; i < 61; ++i) {
            engine.Step();
            min = std::min(min, c.offset());
            max = std::max(max, c.offset());
        }
        EXPECT_GE(min, c.min);
        EXPECT_LE(max, c.max);
        EXPECT_GT(max - min, (c.max - c.min) / 4);
        EXPECT_NEAR(c.offset(), 0, 1e-6);
        EXPECT_EQ(node.AnchoredPosition(), position);
    }
}

TEST_F(MoveTest, StopsTheTweensOfASubtree) {
    Node& child = Node::Create("child", &node);
    auto& group = child.Add<OpacityGroup>();
    Node& other = Node::Create("other");
    FadeTo(group, 0, {1s});
    auto sequence = TweenSequence().Then(ScaleTo(child, 2, {1s})).With(ScaleTo(other, 2, {1s})).Start();
    StopTweensWithin(node);
    engine.Step(1s);
    EXPECT_EQ(group.opacity, 1);
    EXPECT_EQ(child.Scale().x, 1);
    EXPECT_EQ(other.Scale().x, 2);
}

TEST_F(MoveTest, RestartStopsAllTweens) {
    CallAfter(1s, [] { FAIL() << "called after the restart"; });
    engine.Restart();
    engine.Step();
    EXPECT_TRUE(engine.RunUntilIdle());
    engine.Step(2s);
}

struct Guest : Component {
    int greetings = 0;
    void OnGreeted() { ++greetings; }
    static void Describe(Description& d) { d.Bind<&Guest::OnGreeted>(); }
};

class AnimationPlayerTest : public MoveTest {
protected:
    AnimationPlayerTest() {
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "wave.xml") << R"(<clips start="idle">
            <clip name="idle" length="1" loop=""><track of="angle" keys="0:0 1:90" ease="linear"/></clip>
            <clip name="show" length=".5">
              <track of="content.opacity" keys="0:0 .25:1" ease="linear"/>
              <track of="content.scale" keys="0:.6 .5:1" ease="out-back"/>
              <event at=".25" text="OnGreeted"/>
              <event at=".5" text="shown"/>
            </clip>
            <clip name="hide" length=".5"><track of="content.opacity" keys="0:1 .5:0"/></clip>
          </clips>)";
        content.SetActive(true);
        player.endEvent = "over";
        player.event.Add(node, [this](const std::string& text) { events += text + " "; });
        Assets::Get().SetFolder(folder);
        player.clips = "wave";
        node.SetActive(false);
        node.SetActive(true);
    }
    ~AnimationPlayerTest() override { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("clips-{}", getpid());
    Node& content = Node::Create("content", &node);
    AnimationPlayer& player = node.Add<AnimationPlayer>();
    std::string events;
};

TEST_F(AnimationPlayerTest, PlaysClipsAndSendsTheirEvents) {
    auto& guest = node.Add<Guest>();
    engine.Step(1250ms);
    EXPECT_NEAR(node.Angle(), 22.5f, 1e-3) << "the initial state plays automatically in a loop";

    player.Play("show");
    engine.Step(125ms);
    EXPECT_NEAR(content.Get<OpacityGroup>()->opacity, .5f, 1e-5);
    engine.Step(125ms);
    EXPECT_EQ(guest.greetings, 1);
    player.speed = 2;
    player.Play("show");
    engine.Step(250ms);
    EXPECT_EQ(events, "shown ");
    EXPECT_EQ(content.Scale().x, 1);
}

TEST_F(AnimationPlayerTest, SendsTheEndEventIfAClipIsMissingOrHasNoEvents) {
    const LogRecorder log;
    player.Play("dance");
    EXPECT_EQ(events, "");
    engine.Step();
    EXPECT_EQ(events, "over ") << "an unknown state ends immediately";
    EXPECT_EQ(log.Count("dance"), 1);
    player.Play("hide");
    engine.Step(500ms);
    EXPECT_EQ(events, "over over ") << "a state without events also reports its end";
}

} // namespace platform
