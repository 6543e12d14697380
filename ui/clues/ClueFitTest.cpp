#include "ui/clues/ClueFit.h"

#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

static constexpr platform::Vec2 cellArea{132, 138};

TEST(ClueFitTest, UsesLargestFontThatFits) {
    platform::Engine engine;
    const auto style = *platform::TextStyle::Parse("clue");
    const struct {
        const char* clue;
        float minSize, maxSize; // range of font sizes
    } cases[] = {
        {"Not well", 34, 34},
        {"Coconut tree", 34, 34},
        {"Foot or mile measure", 32, 34},
        {"Restaurant", 20, 31},       // must not be split
        {"Restau#rants", 34, 34},     // # allows a split
        {"Long-eared hound", 34, 34}, // a hyphen allows a split, too
        {"Incomprehensibilities", 12, 13},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.clue);
        const float size = SizeHintToFit(c.clue, style, cellArea, 34).size;
        EXPECT_GE(size, c.minSize);
        EXPECT_LE(size, c.maxSize);
    }
    EXPECT_LT(SizeHintToFit("Foot or mile measure", style, {cellArea.x, cellArea.y / 2}, 34).size, 32)
        << "half a cell requires a smaller font";
}

TEST(ClueFitTest, BreaksWordsOnlyToSaveLines) {
    platform::Engine engine;
    const auto style = *platform::TextStyle::Parse("clue");
    const auto textOf = [&](const char* clue) { return SizeHintToFit(clue, style, cellArea, 34).text; };
    EXPECT_EQ(textOf("Use scis#sors"), "USE SCISSORS");
    EXPECT_EQ(textOf("So#prano's big mo#ment"), "SO\u00adPRANO'S BIG MOMENT");
    const auto two = FitTwoHints("Use scis#sors", "Accu#mulate", style, cellArea, 34);
    EXPECT_EQ(two.upper, "USE SCISSORS");
    EXPECT_EQ(two.lower, "ACCU\u00adMULATE");
}

TEST(ClueFitTest, LongClueGetsMoreHeightThanShortOne) {
    platform::Engine engine;
    const auto style = *platform::TextStyle::Parse("clue");
    const auto alike = FitTwoHints("Massage", "Sick", style, cellArea, 34);
    EXPECT_EQ(alike.size, 34);
    EXPECT_NEAR(alike.upperHeight, cellArea.y / 2, 1);
    const auto unequal = FitTwoHints("Stove", "Toy with a long string", style, cellArea, 34);
    EXPECT_GE(unequal.size, 32) << "the long clue fits on three lines";
    EXPECT_LT(unequal.upperHeight, cellArea.y / 3);
}

} // namespace client
