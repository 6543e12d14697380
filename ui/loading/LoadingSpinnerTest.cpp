#include "ui/loading/LoadingSpinner.h"

#include "platform/widgets/WidgetTest.h"
#include "ui/TestLayouts.h"

namespace client {

using platform::FillDirection;

using LoadingSpinnerTest = platform::WidgetTest;

TEST_F(LoadingSpinnerTest, GrowsFromOneEndAndShrinksToTheOther) {
    TestLayouts layouts;
    auto& spinner = layouts.Create<LoadingSpinner>(R"(
        <LoadingSpinner SingleSideSpeed="1" ReverseDelay=".5" MinFill=".2" MaxFill=".8" RotateSpeed="90">
          <Image name="Image"/>
        </LoadingSpinner>)",
                                                   screen);
    const auto& ring = *spinner.node->GetBelow<platform::Image>();
    const struct {
        double time;
        FillDirection direction;
        float min, max;
    } cases[] = {{.5, FillDirection::Clockwise, .7f, .8f},
                 {1.2, FillDirection::CounterClockwise, .8f, .8f},
                 {1.6, FillDirection::CounterClockwise, .4f, .7f},
                 {2.7, FillDirection::Clockwise, .2f, .2f},
                 {3.1, FillDirection::Clockwise, .3f, .6f}};
    double now = 0;
    for (const auto& c : cases) {
        engine.Step(platform::Seconds(c.time - now));
        now = c.time;
        EXPECT_EQ(ring.fillDirection, c.direction) << c.time;
        EXPECT_GE(ring.fillAmount, c.min - .001f) << c.time;
        EXPECT_LE(ring.fillAmount, c.max + .001f) << c.time;
    }
    EXPECT_NEAR(ring.node->Angle(), 3.1f * 90, .1f);
}

} // namespace client
