#include "ui/clues/ClueFit.h"

#include "platform/draw/LineBreaks.h"
#include "platform/draw/TextLayout.h"
#include "ui/UIUtils.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/split.hpp>

namespace client {

namespace {

/// The words of a clue are broken only if the font size would otherwise be below this.
constexpr float minWholeWordSize = 32;
constexpr float minFontSize = 12;
constexpr float capitalHeight = .72f; // height of capitals, relative to the font size
constexpr float margin = 7;           // space above and below the text

std::string WithoutMarks(std::string_view hint) { return boost::erase_all_copy(std::string(hint), "#"); }

struct FontFit {
    float size;
    bool mayBreakWords; // whether words may be broken at their "#" marks
};

/// Measures a clue at many font sizes.
class ClueMeasurer {
public:
    ClueMeasurer(std::string_view hint, const platform::TextStyle& style)
        : hint(hint), style(style), whole(platform::LineBreaks::Of(PrepareHint(WithoutMarks(hint)), style)),
          breakable(hint.contains('#') ? platform::LineBreaks::Of(PrepareHint(std::string(hint)), style) : whole) {
        const auto twoLines = platform::TextLayout::Make("A\nA", style, {0, 0});
        lineHeight = (twoLines->Lines()[1].baseline - twoLines->Lines()[0].baseline) / twoLines->FontSize();
    }

    /// Returns the height of the text. With `mayBreakWords`, words may be broken at their "#" marks. Returns none if a
    /// word is still wider than `width`.
    std::optional<float> MeasureHeight(float width, float size, bool mayBreakWords) const {
        const auto lines = (mayBreakWords ? breakable : whole).Wrap(width / size);
        if (!lines.areWordsWhole) return {};
        return (float(lines.count - 1) * lineHeight + capitalHeight) * size;
    }

    /// Returns the text for the chosen size. Words are broken only where that saves a line.
    std::string TextFor(float width, FontFit fit) const {
        if (!fit.mayBreakWords) return PrepareHint(WithoutMarks(hint));
        const int maxLines = breakable.Wrap(width / fit.size).count;
        std::vector<std::string> words;
        boost::split(words, hint, [](char c) { return c == ' '; });
        for (auto& word : words) {
            if (!word.contains('#')) continue;
            const std::string marked = std::exchange(word, WithoutMarks(word));
            const auto text = PrepareHint(boost::join(words, " "));
            const auto lines = platform::LineBreaks::Of(text, style).Wrap(width / fit.size);
            if (!lines.areWordsWhole || lines.count > maxLines) word = marked;
        }
        return PrepareHint(boost::join(words, " "));
    }

private:
    std::string hint;
    const platform::TextStyle& style;
    platform::LineBreaks whole, breakable;
    float lineHeight; // height of a line, relative to the font size
};

/// Returns the largest font size that fits, or `minFontSize` if none does. Words are broken only if the size would
/// otherwise be below `minWholeWordSize`.
template <class Fit> FontFit FindLargestFit(float maxSize, Fit fits) {
    for (float size = maxSize; size >= std::min(maxSize, minWholeWordSize); --size)
        if (fits(size, false)) return {size, false};
    for (float size = maxSize; size > minFontSize; --size)
        if (fits(size, true)) return {size, true};
    return {minFontSize, true};
}

} // namespace

FittedHint SizeHintToFit(std::string_view hint, const platform::TextStyle& style, platform::Vec2 area, float maxSize) {
    const ClueMeasurer clue(hint, style);
    const FontFit fit = FindLargestFit(maxSize, [&](float size, bool mayBreakWords) {
        const auto height = clue.MeasureHeight(area.x, size, mayBreakWords);
        return height && *height <= area.y - 2 * margin;
    });
    return {clue.TextFor(area.x, fit), fit.size};
}

TwoHintLayout FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                          platform::Vec2 area, float maxSize) {
    const ClueMeasurer first(upper, style), second(lower, style);
    float upperHeight = area.y / 2;
    const FontFit fit = FindLargestFit(maxSize, [&](float candidate, bool mayBreakWords) {
        const auto above = first.MeasureHeight(area.x, candidate, mayBreakWords),
                   below = second.MeasureHeight(area.x, candidate, mayBreakWords);
        if (!above || !below) return false;
        const float freeHeight = area.y - *above - *below;
        upperHeight = *above + freeHeight / 2;
        return freeHeight >= 3 * margin;
    });
    return {first.TextFor(area.x, fit), second.TextFor(area.x, fit), fit.size, upperHeight};
}

} // namespace client
