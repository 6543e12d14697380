#include "ui/widgets/StateSwitch.h"

#include "platform/scene/Canvas.h"
#include "simulation/TestSimulation.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "ui/widgets/ExperimentStateSwitch.h"
#include "ui/widgets/GameWidgetTest.h"
#include "ui/widgets/NewBadgeWidget.h"
#include "ui/widgets/RectTransformSwitch.h"

namespace client {

using namespace std::chrono_literals;

class StateSwitchTest : public GameWidgetTest {
protected:
    static std::string ShownObjects(const platform::Node& root) {
        std::string names;
        for (const platform::Node* child : root.Children())
            if (child->IsActive()) names += child->Name();
        return names;
    }
};

TEST_F(StateSwitchTest, ShowsTheObjectsOfAState) {
    struct {
        const char *name, *exclusive, *state, *shown;
    } cases[] = {
        {"the last state that a shared object belongs to decides", "false", "a", "x"},
        {"the chosen state decides", "true", "a", "xy"},
        {"another state", "true", "b", "yz"},
        {"an unknown state shows nothing", "false", "c", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& states = Build<StateSwitch>(fmt::format(R"(<StateSwitch node="s" states="a b" setOnlyActive="{}">
            <Node node="x" in="s:a"/><Node node="y" in="s:a,b"/><Node node="z" in="s:b"/>
        </StateSwitch>)",
                                                      c.exclusive));
        states.SetState(c.state);
        EXPECT_EQ(ShownObjects(*states.node), c.shown);
        EXPECT_EQ(states.State(), c.state);
    }
}

TEST_F(StateSwitchTest, FadesObjectsWithOpacityGroup) {
    auto& states = Build<StateSwitch>(R"(<StateSwitch node="s" states="a b">
        <OpacityGroup node="x" in="s:a"/><OpacityGroup node="y" in="s:b"/><Node node="z" in="s:a"/>
    </StateSwitch>)");
    states.SetState("a");
    const auto fade = states.SetStateFade("b", 300ms);
    EXPECT_EQ(ShownObjects(*states.node), "xy") << "objects without an opacity group are hidden at once";
    AdvanceTime(200ms);
    EXPECT_FALSE(fade.IsReady());
    AdvanceTime(150ms);
    EXPECT_TRUE(fade.IsReady());
    const auto& x = *states.node->Find("x")->Get<platform::OpacityGroup>();
    const auto& y = *states.node->Find("y")->Get<platform::OpacityGroup>();
    EXPECT_EQ(x.opacity, 0);
    EXPECT_FALSE(x.blocksTouches);
    EXPECT_EQ(y.opacity, 1);
    EXPECT_EQ(states.State(), "a");

    states.SetState("a");
    EXPECT_EQ(ShownObjects(*states.node), "xz");
    EXPECT_EQ(x.opacity, 1);
    EXPECT_TRUE(x.blocksTouches);

    WrapErrors(states.SetStateFade("b", 1s));
    AdvanceTime(100ms);
    WrapErrors(states.SetStateFade("a", 0s));
    AdvanceTime(1s);
    EXPECT_EQ(x.opacity, 1) << "the last call determines the state";
    EXPECT_EQ(y.opacity, 0);
}

TEST_F(StateSwitchTest, ExperimentSelectsState) {
    const char* chooser = R"(<ExperimentStateSwitch>
        <Node name="Objects" experimentName="tea_party" variant="1"><Node node="x" name="Objects"/></Node>
        <Node name="Objects" experimentName="tea_party"><Node node="y" name="Objects"/></Node>
    </ExperimentStateSwitch>)";
    const char* states = R"(<StateSwitch states="0 1" experimentName="tea_party"/>)";
    const auto& outside = Build<ExperimentStateSwitch>(chooser);
    engine.Step();
    EXPECT_FALSE(outside.node->Find("x")->IsActive());
    EXPECT_TRUE(outside.node->Find("y")->IsActive());

    game::InitializeExperiments(*player, "");
    player->experiments->ReceiveRemoteConfig({{"tea_party", "1"}});
    const auto& inside = Build<ExperimentStateSwitch>(chooser);
    const auto& state = Build<StateSwitch>(states);
    engine.Step();
    EXPECT_TRUE(inside.node->Find("x")->IsActive());
    EXPECT_FALSE(inside.node->Find("y")->IsActive());
    EXPECT_EQ(state.State(), "1");
}

TEST_F(StateSwitchTest, MovesNodesToParentOfState) {
    auto& parentSwitch = Build<RectTransformSwitch>(R"(<RectTransformSwitch>
        <Node node="left" w="100" at="left"/><Node node="right" w="200" at="right"/>
        <Node name="transforms" defaultParent="left">
            <Node name="target" size="10x10"/>
            <Node name="parents" stateName="wide" reparent="right"/>
        </Node>
    </RectTransformSwitch>)");
    const platform::Node& moved = *parentSwitch.node->Find("target");
    parentSwitch.SetState("wide");
    EXPECT_EQ(moved.Parent()->Name(), "right");
    EXPECT_FLOAT_EQ(moved.Size().x, 200);
    parentSwitch.SetState("anything else");
    EXPECT_EQ(moved.Parent()->Name(), "left");
}

TEST_F(StateSwitchTest, NewBadgeShowsUntilSeen) {
    const auto simulation = std::make_shared<TestSimulation>();
    game::AddFlagCommands(simulation->commands);
    ServiceLocator::SimulationManager = simulation;
    auto& badge =
        Build<NewBadgeWidget>(R"(<NewBadgeWidget flag="seen_teapot"><Node name="newBadgeObject"/></NewBadgeWidget>)");
    const platform::Node& shown = *badge.node->Find("newBadgeObject");
    engine.Step();
    EXPECT_TRUE(shown.IsActive());
    badge.SetSeen();
    engine.Step();
    EXPECT_FALSE(shown.IsActive());
    EXPECT_TRUE(game::CheckFlag(*player, "seen_teapot"));
    badge.ClearFlag();
    engine.Step();
    EXPECT_TRUE(shown.IsActive());
}

} // namespace client
