#include "ui/widgets/ProgressBar.h"

#include "ui/widgets/GameWidgetTest.h"

namespace client {

using namespace std::chrono_literals;

class ProgressBarTest : public GameWidgetTest {
protected:
    ProgressBar& bar = Build<ProgressBar>(R"(<ProgressBar at="centre" size="200x40" minProgressBarWidth="12">
        <Image name="progressBar" at="left" size="50x40"/>
        <Text name="progressBarText"/>
    </ProgressBar>)");
    const platform::Node& fill = *bar.node->Find("progressBar");
    std::string Text() const { return TextOf(*bar.node, "progressBarText"); }
};

TEST_F(ProgressBarTest, ShowsFractionAndText) {
    struct {
        int value, total;
        bool isShown;
        float width;
        const char* text;
    } cases[] = {{0, 10, false, 12, "0/10"},
                 {5, 10, true, 100, "5/10"},
                 {15, 10, true, 200, "15/10"},
                 {1, 1000, true, 12, "1/1000"},
                 {3, 0, false, 12, "3/0"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        bar.Setup(c.value, c.total);
        EXPECT_EQ(fill.IsActive(), c.isShown);
        EXPECT_FLOAT_EQ(fill.Size().x, c.width);
        EXPECT_EQ(Text(), c.text);
    }
}

TEST_F(ProgressBarTest, GrowsToItsNewValue) {
    bar.Setup(2, 10);
    const auto growth = bar.AnimateProgressBar(8, 1s);
    AdvanceTime(500ms);
    EXPECT_EQ(Text(), "8/10");
    EXPECT_GT(fill.Size().x, 41);
    EXPECT_LT(fill.Size().x, 159);
    EXPECT_EQ(bar.Value(), 2);
    AdvanceTime(600ms);
    EXPECT_TRUE(growth.IsReady());
    EXPECT_FLOAT_EQ(fill.Size().x, 160);
    EXPECT_EQ(bar.Value(), 8);

    WrapErrors(bar.AnimateProgressBar(10, 1s));
    AdvanceTime(500ms);
    bar.Setup(1, 5); // sets another value during the animation
    AdvanceTime(1s);
    EXPECT_FLOAT_EQ(fill.Size().x, 40);
    EXPECT_EQ(Text(), "1/5");
    EXPECT_EQ(bar.Value(), 1);
}

} // namespace client
