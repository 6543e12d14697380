#include "platform/draw/TextLayout.h"

#include "platform/draw/LineBreaks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace platform;

namespace {

TextStyle Style(float size, float smallest = 0) {
    TextStyle style;
    style.size = size;
    style.smallest = smallest;
    return style;
}

std::vector<std::string> LinesOf(const TextLayout& layout) {
    std::vector<std::string> lines(layout.Lines().size());
    for (const auto& character : layout.Characters())
        if (character.word >= 0 || character.code == ' ') lines[character.line] += char(character.code);
    return lines;
}

TEST(MarkupTest, RemovesOnlyTheTagsThatItKnows) {
    struct {
        const char *source, *text;
        size_t spans;
    } cases[] = {{"plain", "plain", 0},
                 {"a <b>b</b> c", "a b c", 1},
                 {"<color=#FF0000>open to the end", "open to the end", 1},
                 {"<color=red><b>both</color></b>", "both", 2},
                 {"3 < 4 and 5 > 4", "3 < 4 and 5 > 4", 0},
                 {"I <3 <b>you</b>", "I <3 you", 1},
                 {"<size=0>x</size> <color=nocolour>y", "<size=0>x <color=nocolour>y", 0},
                 {"</b>x", "x", 0},
                 {"<unknown>x</unknown>", "<unknown>x</unknown>", 0},
                 {"<b", "<b", 0}};
    for (const auto& c : cases) {
        const Markup markup = Markup::Parse(c.source, 40);
        EXPECT_EQ(markup.text, c.text);
        EXPECT_EQ(markup.spans.size(), c.spans) << c.source;
    }
    EXPECT_EQ(Markup::Parse("<size=50%>x</size>", 40).spans.at(0).size, 20);
}

TEST(TextLayoutTest, BreaksAtSoftHyphensAndShowsThemOnlyThere) {
    const auto narrow = TextLayout::Make("PAS\u00adSENGER", Style(30), {120, 0});
    EXPECT_THAT(LinesOf(*narrow), testing::ElementsAre("PAS-", "SENGER"));
    EXPECT_EQ(narrow->Words().size(), 1u);
    EXPECT_GT(narrow->Characters().back().baseline, narrow->Characters().front().baseline + 20);

    const auto wide = TextLayout::Make("PAS\u00adSENGER", Style(30), {400, 0});
    EXPECT_THAT(LinesOf(*wide), testing::ElementsAre("PASSENGER"));
}

TEST(LineBreaksTest, PredictTheLinesAtAnyWidth) {
    for (const std::string text : {"A kind of dog with long ears", "PAS\u00adSENGER TRAIN", "Long-eared hound",
                                   "First\n\nand a third paragraph", "x"}) {
        const LineBreaks breaks = LineBreaks::Of(text, Style(30));
        for (float width = 60; width < 500; width += 7) {
            SCOPED_TRACE(fmt::format("{} in {}", text, width));
            const auto layout = TextLayout::Make(text, Style(30), {width, 0});
            const auto wrapped = breaks.Wrap(width / 30);
            bool areWordsWhole = true;
            const auto characters = layout->Characters();
            for (size_t i = 1; i < characters.size(); ++i)
                areWordsWhole &= characters[i].word < 0 || characters[i].word != characters[i - 1].word ||
                                 characters[i].line == characters[i - 1].line || characters[i - 1].code == '-';
            EXPECT_EQ(wrapped.areWordsWhole, areWordsWhole);
            if (!wrapped.breaksWords) EXPECT_EQ(wrapped.count, int(layout->Lines().size()));
        }
    }
}

TEST(TextLayoutTest, BeginsNoLineWithADash) {
    TextStyle style = Style(30);
    style.align = TextAlign::Left;
    for (float width = 150; width < 400; width += 10) {
        const auto layout = TextLayout::Make("Rivals near — each letter <b>counts — all</b> day", style, {width, 0});
        for (const auto& line : layout->Lines())
            EXPECT_NE(layout->Characters()[size_t(line.firstCharacter)].code, U'—') << width;
    }
}

TEST(TextLayoutTest, EndsNoLineWithARussianWordOfOneLetter) {
    for (float width = 150; width < 400; width += 10) {
        const auto layout = TextLayout::Make("В магазине и дома с утра: буквы в новых нарядах", Style(30), {width, 0});
        const auto& characters = layout->Characters();
        for (const auto& line : layout->Lines()) {
            const auto next = size_t(line.firstCharacter);
            if (next > 2) EXPECT_FALSE(characters[next - 3].code == ' ' && characters[next - 1].code == ' ') << width;
        }
    }
}

TEST(TextLayoutTest, ShrinksUntilItFitsWithoutBreakingWords) {
    const auto fitted = TextLayout::Make("PASSENGER VEHICLE", Style(60, 10), {138, 138});
    EXPECT_THAT(LinesOf(*fitted), testing::ElementsAre(testing::StartsWith("PASSENGER"), "VEHICLE"));
    EXPECT_LT(fitted->FontSize(), 30);
    EXPECT_LE(fitted->Size().x, 138.5f);

    EXPECT_EQ(TextLayout::Make("Hi", Style(60, 10), {138, 138})->FontSize(), 60) << "a text that fits keeps its size";
    EXPECT_EQ(TextLayout::Make("PASSENGER VEHICLE", Style(60, 40), {138, 138})->FontSize(), 40)
        << "the font is never smaller than the minimum size";
    TextStyle name = Style(60, 40);
    name.wrap = false;
    const auto cut = TextLayout::Make("Wolfgang Amadeus Mozart", name, {300, 80});
    EXPECT_LE(cut->Size().x, 300.5f) << "the text is truncated";
    EXPECT_GT(cut->Size().x, 250);
}

TEST(TextLayoutTest, VeryLongWordsWrapAndKeepTheirLinks) {
    TextStyle style = Style(40);
    style.align = TextAlign::Left;
    const auto layout =
        TextLayout::Make(std::string(300, 'x') + "<link=\"tea\">o</link>" + std::string(300, 'x'), style, {900, 0});
    EXPECT_EQ(layout->Characters().size(), 601u);
    EXPECT_EQ(layout->Words().size(), 1u);
    for (size_t i = 0; i + 1 < layout->Lines().size(); ++i) EXPECT_GT(layout->Lines()[i].bounds.width, 800);
    const auto& linked = layout->Characters()[300];
    EXPECT_EQ(linked.code, U'o');
    EXPECT_EQ(layout->LinkAt({linked.x + 2, linked.baseline - 5}), "tea");
    EXPECT_EQ(layout->LinkAt({linked.x - 2, linked.baseline - 5}), "");
}

TEST(TextLayoutTest, ReplacesUnknownCharactersWithAnEllipsis) {
    const auto layOut = [](const char* text) { return TextLayout::Make(text, Style(40), {900, 0}); };
    EXPECT_EQ(layOut("Hi \U00016FF5\U00016FF6\U00016FF5 <b>you</b>")->Characters().size(), 8u) << "Hi … you";
    EXPECT_EQ(layOut("\U00016FF5")->Characters().size(), 1u);
}

TEST(TextLayoutTest, EmojisKeepTheirColours) {
    EXPECT_TRUE(TextLayout::Make("Hi", Style(40), {})->RasterAt(1).takesColour);
    const auto layout = TextLayout::Make("😀", Style(40), {});
    const auto& drawn = layout->RasterAt(1);
    EXPECT_FALSE(drawn.takesColour);
    int yellow = 0;
    for (int y = 0; y < drawn.bitmap->Height(); ++y)
        for (int x = 0; x < drawn.bitmap->Width(); ++x) {
            const Colour pixel = drawn.bitmap->At(x, y);
            yellow += pixel.a > .9f && pixel.r > .8f && pixel.b < .5f;
        }
    EXPECT_GT(yellow, 300);
}

TEST(TextLayoutTest, LinesOfEmojisDoNotOverlap) {
    for (const float lineHeight : {1.f, 1.2f}) {
        TextStyle style = Style(40);
        style.lineHeight = lineHeight;
        const float one = TextLayout::Height("🟩", style, 300);
        EXPECT_GT(TextLayout::Height("🟩\n🟩\n🟩", style, 300), 2.99f * one) << lineHeight;
        EXPECT_NEAR(TextLayout::Height("a\nb\nc 🟩", style, 300) - TextLayout::Height("a\nb 🟩", style, 300),
                    TextLayout::Height("a\nb\nc", style, 300) - TextLayout::Height("a\nb", style, 300), .1f)
            << "emojis do not change the height of other lines";
    }
}

TEST(TextLayoutTest, LeavesNoWordAloneOnTheLastLine) {
    const float firstLineWidth = TextLayout::Make("Something went", Style(80), {0, 0})->Size().x;
    const auto balanced = TextLayout::Make("Something went wrong", Style(80), {firstLineWidth + 20, 0});
    EXPECT_THAT(LinesOf(*balanced), testing::ElementsAre(testing::StartsWith("Something"), "went wrong"));
    for (const auto& line : balanced->Lines()) EXPECT_NEAR(line.bounds.Centre().x, firstLineWidth / 2 + 10, 1);

    TextStyle leftAligned = Style(40);
    leftAligned.align = TextAlign::Left;
    const float allButLast = TextLayout::Make("Win gems in matches. The best ten get", leftAligned, {0, 0})->Size().x;
    const auto leftAlignedLayout =
        TextLayout::Make("Win gems in matches. The best ten get coins.", leftAligned, {allButLast + 5, 0});
    EXPECT_THAT(LinesOf(*leftAlignedLayout), testing::ElementsAre(testing::_, testing::StartsWith("The best")));
    EXPECT_NEAR(leftAlignedLayout->Lines()[1].bounds.x, 0, 1);
}

TEST(TextLayoutTest, LatoAlwaysHasTheSameLineHeight) {
    const auto layout = TextLayout::Make("one\ntwo", Style(100), {});
    EXPECT_NEAR(layout->Size().y, 200, .1f);
    EXPECT_NEAR(layout->Lines()[0].baseline, 80.5f, .1f);
}

TEST(TextLayoutTest, FindsTheLinkUnderAPoint) {
    TextStyle style = Style(40);
    style.align = TextAlign::Left;
    const auto layout = TextLayout::Make("Read <link=\"https://rules\">the rules</link> first", style, {800, 100});
    const auto& inLink = layout->Characters()[7];
    EXPECT_EQ(layout->LinkAt({inLink.x + 2, inLink.baseline - 5}), "https://rules");
    EXPECT_EQ(layout->LinkAt({5, inLink.baseline - 5}), "");
    EXPECT_EQ(layout->LinkAt({inLink.x, 5}), "") << "above the line";
}

TEST(TextLayoutTest, HeightFollowsTheTextAndPositionFollowsTheStyle) {
    const float one = TextLayout::Height("one", Style(40), 300);
    EXPECT_NEAR(TextLayout::Height("one\ntwo\nthree", Style(40), 300), 3 * one, 1);
    EXPECT_GT(TextLayout::Height("many words that need several lines", Style(40), 300), 1.9f * one);

    TextStyle style = Style(40);
    style.align = TextAlign::Right;
    style.place = VerticalAlign::Bottom;
    const auto& line = TextLayout::Make("x", style, {300, 200})->Lines()[0].bounds;
    EXPECT_NEAR(line.Right(), 300, .1f);
    EXPECT_NEAR(line.Top(), 200, .1f);
}

// A score that counts up while it grows needs a new layout and a new size in each frame. The caches have to drop old
// layouts and bitmaps.
TEST(TextLayoutTest, EvictsOldLayoutsAndRasters) {
    const std::weak_ptr text = TextLayout::Make("0", Style(40), {});
    const float width = text.lock()->Size().x;
    const std::weak_ptr size = text.lock()->RasterAt(1).bitmap;
    for (int scale = 2; scale <= 10; ++scale) text.lock()->RasterAt(float(scale));
    EXPECT_TRUE(size.expired());
    for (int score = 1; score <= 1000; ++score) TextLayout::Make(std::to_string(score), Style(40), {});
    EXPECT_TRUE(text.expired());
    EXPECT_EQ(TextLayout::Make("0", Style(40), {})->Size().x, width)
        << "the layout is created again after it left the cache";
}

} // namespace
