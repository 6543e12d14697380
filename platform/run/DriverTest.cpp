#include "platform/run/Driver.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

namespace {
struct Door : Component {
    Ref<Node> OKButton;
    static void Describe(Description& d) { d.Optional<&Door::OKButton>(); }
};
} // namespace

class DriverTest : public testing::Test {
protected:
    Node& AddButton(const char* name, Node& parent, Vec2 at) {
        Node& node = Node::Create(name, &parent);
        node.SetAnchoredPosition(at);
        node.Add<PointerEvents>().click.Add(node, [this, name](PointerEvent&) { taps += std::string(name) + " "; });
        return node;
    }
    std::string ErrorOf(std::string_view line) {
        try {
            driver.RunStep(line);
        } catch (const DriveError& error) {
            return error.what();
        }
        return "";
    }

    Engine engine;
    Driver driver;
    Node& canvas = [this]() -> Node& {
        driver.timeout = Seconds(.1);
        Node& node = Node::Create("canvas");
        node.Add<Canvas>();
        return node;
    }();
    std::string taps;
};

TEST_F(DriverTest, TapsOnlyVisibleUncoveredNodes) {
    Node& low = AddButton("low", canvas, {0, 0});
    AddButton("cell", canvas, {0, 300});
    AddButton("cell", canvas, {200, 300}).SetName("cell");
    canvas.Add<Door>().OKButton = low;
    driver.RunStep("tap OKButton");
    driver.RunStep("tap canvas/cell[1]");
    EXPECT_EQ(taps, "low cell ");
    EXPECT_EQ(ErrorOf("tap Door"), "there is no Door on screen");
    EXPECT_EQ(ErrorOf("tap cell[2]"), "there is no cell[2] on screen");
    EXPECT_EQ(ErrorOf("jump"), "\"jump\" is not a valid step");
    EXPECT_EQ(ErrorOf("wait inf"), "\"wait inf\" is not a valid step");
    low.Add<OpacityGroup>().opacity = 0;
    EXPECT_EQ(ErrorOf("tap low"), "low is not visible");
    low.Get<OpacityGroup>()->opacity = 1;
    AddButton("lid", canvas, {10, 10});
    EXPECT_EQ(ErrorOf("tap low"), "low is covered by canvas/lid");
    low.SetAnchoredPosition({2000, 0});
    EXPECT_EQ(ErrorOf("tap low"), "low is off screen, at 2621,1344");
    EXPECT_EQ(taps, "low cell ");
}

TEST_F(DriverTest, WaitsForNodesToAppear) {
    Node& late = AddButton("late", canvas, {0, 0});
    late.SetActive(false);
    MainLoop::Get().After(Seconds(.05), [&] { late.SetActive(true); });
    driver.RunStep("tap late");
    EXPECT_EQ(taps, "late ");
}

TEST_F(DriverTest, ScriptErrorsNameTheFileAndLine) {
    const auto file = std::filesystem::temp_directory_path() / fmt::format("drive-{}.txt", getpid());
    std::ofstream(file) << "# a walk\nwait 0.1\n\ntap Nothing\n";
    try {
        driver.RunFile(file);
        ADD_FAILURE() << "the script must fail at the missing node";
    } catch (const DriveError& error) {
        EXPECT_EQ(error.what(), file.string() + ":4: there is no Nothing on screen");
    }
    std::filesystem::remove(file);
}

} // namespace platform
