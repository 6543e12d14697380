#include "ui/clues/ClueFit.h"

#include "platform/draw/TextLayout.h"
#include "platform/scene/Engine.h"
#include "ui/UIUtils.h"

#include <gtest/gtest.h>

namespace client {

TEST(ClueFitTest, CluesAreAsLargeAsTheirCellAllows) {
    platform::Engine engine;
    const auto style = *platform::TextStyle::Parse("clue");
    const platform::Vec2 room{128, 128};
    const struct {
        const char* clue;
        int lines;
        float from, to; // the size
    } cases[] = {
        {"Not well", 2, 30, 30},
        {"Peach center", 2, 20, 30},
        {"Coconut tree", 2, 20, 30},
        {"Foot or mile measure", 3, 20, 30}, // no two lines hold it at a size one can read
        {"Restaurant", 1, 12, 20},           // not to be parted
        {"Restau#rants", 2, 25, 30},         // but here
        {"Long-eared hound", 3, 20, 30},     // and a real hyphen serves as well
        {"Incomprehensibilities", 1, 12, 12},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.clue);
        auto fitted = style;
        fitted.size = SizeHintToFit(c.clue, style, room, simpleClue);
        EXPECT_GE(fitted.size, c.from);
        EXPECT_LE(fitted.size, c.to);
        if (fitted.size > 12)
            EXPECT_EQ(platform::TextLayout::Make(PrepareHint(c.clue), fitted, room)->Lines().size(), size_t(c.lines));
    }
}

} // namespace client
