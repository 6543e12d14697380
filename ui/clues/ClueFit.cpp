#include "ui/clues/ClueFit.h"

#include "platform/draw/LineBreaks.h"
#include "platform/draw/TextLayout.h"
#include "ui/UIUtils.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/split.hpp>

namespace client {

namespace {

constexpr float comfortable = 32; // minimum for whole words; the smallest cells are drawn at 75 %
constexpr float readable = 12;
constexpr float capital = .72f; // height of capitals, relative to the font size
constexpr float margin = 7;     // space above and below the text

std::string WithoutMarks(std::string_view hint) { return boost::erase_all_copy(std::string(hint), "#"); }

struct Size {
    float size;
    bool mayBreakWords; // words may break at "#"
};

/// Measures a clue at many font sizes.
class TriedClue {
public:
    TriedClue(std::string_view hint, const platform::TextStyle& style)
        : hint(hint), style(style), whole(platform::LineBreaks::Of(PrepareHint(WithoutMarks(hint)), style)),
          breakable(hint.contains('#') ? platform::LineBreaks::Of(PrepareHint(std::string(hint)), style) : whole) {
        const auto two = platform::TextLayout::Make("A\nA", style, {0, 0});
        lineHeight = (two->Lines()[1].baseline - two->Lines()[0].baseline) / two->FontSize();
    }

    /// Returns the height of the text; none if a word does not fit into the width.
    std::optional<float> HeightIn(float width, float size, bool mayBreakWords) const {
        const auto lines = (mayBreakWords ? breakable : whole).Fill(width / size);
        if (!lines.areWordsWhole) return {};
        return (float(lines.count - 1) * lineHeight + capital) * size;
    }

    /// Returns the text for the chosen size, with only those word breaks that save a line.
    std::string TextIn(float width, Size found) const {
        if (!found.mayBreakWords) return PrepareHint(WithoutMarks(hint));
        const int maxLines = breakable.Fill(width / found.size).count;
        std::vector<std::string> words;
        boost::split(words, hint, [](char c) { return c == ' '; });
        for (auto& word : words) {
            if (!word.contains('#')) continue;
            const std::string marked = std::exchange(word, WithoutMarks(word));
            const auto text = PrepareHint(boost::join(words, " "));
            const auto lines = platform::LineBreaks::Of(text, style).Fill(width / found.size);
            if (!lines.areWordsWhole || lines.count > maxLines) word = marked;
        }
        return PrepareHint(boost::join(words, " "));
    }

private:
    std::string hint;
    const platform::TextStyle& style;
    platform::LineBreaks whole, breakable;
    float lineHeight; // relative to the font size
};

/// Returns the largest size that fits. Words stay whole down to the `comfortable` size.
template <class Fit> Size LargestThatFits(float largest, Fit fits) {
    for (float size = largest; size >= std::min(largest, comfortable); --size)
        if (fits(size, false)) return {size, false};
    for (float size = largest; size > readable; --size)
        if (fits(size, true)) return {size, true};
    return {readable, true};
}

} // namespace

FittedHint SizeHintToFit(std::string_view hint, const platform::TextStyle& style, platform::Vec2 room, float largest) {
    const TriedClue clue(hint, style);
    const Size found = LargestThatFits(largest, [&](float size, bool mayBreakWords) {
        const auto height = clue.HeightIn(room.x, size, mayBreakWords);
        return height && *height <= room.y - 2 * margin;
    });
    return {clue.TextIn(room.x, found), found.size};
}

SharedRoom FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                       platform::Vec2 room, float largest) {
    const TriedClue first(upper, style), second(lower, style);
    float upperHeight = room.y / 2;
    const Size found = LargestThatFits(largest, [&](float tried, bool mayBreakWords) {
        const auto above = first.HeightIn(room.x, tried, mayBreakWords),
                   below = second.HeightIn(room.x, tried, mayBreakWords);
        if (!above || !below) return false;
        const float spare = room.y - *above - *below;
        upperHeight = *above + spare / 2;
        return spare >= 3 * margin;
    });
    return {first.TextIn(room.x, found), second.TextIn(room.x, found), found.size, upperHeight};
}

} // namespace client
