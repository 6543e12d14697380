#include "ui/clues/ClueFit.h"

#include "platform/draw/LineBreaks.h"
#include "platform/draw/TextLayout.h"
#include "ui/UIUtils.h"

#include <boost/algorithm/string/erase.hpp>

namespace client {

namespace {

constexpr float comfortable = 32; // the smallest cells are drawn at three quarters
constexpr float readable = 12;
constexpr float capital = .72f; // of the size: clues have nothing but capitals
constexpr float margin = 7;     // above and below

std::string WithoutMarks(std::string_view hint) { return boost::erase_all_copy(std::string(hint), "#"); }

/// A clue that is tried in many sizes.
class TriedClue {
public:
    TriedClue(std::string_view hint, const platform::TextStyle& style)
        : whole(platform::LineBreaks::Of(PrepareHint(WithoutMarks(hint)), style)),
          parted(hint.contains('#') ? platform::LineBreaks::Of(PrepareHint(std::string(hint)), style) : whole) {
        const auto two = platform::TextLayout::Make("A\nA", style, {0, 0});
        lineHeight = (two->Lines()[1].baseline - two->Lines()[0].baseline) / two->FontSize();
    }

    /// What its letters take in height. Nothing when a word is wider than the room, or torn.
    std::optional<float> HeightIn(float width, float size, bool mayPart) const {
        const auto lines = (mayPart ? parted : whole).Fill(width / size);
        if (!lines.areWordsWhole) return {};
        return (float(lines.count - 1) * lineHeight + capital) * size;
    }

private:
    platform::LineBreaks whole, parted;
    float lineHeight; // a share of the size
};

/// The first size that fits, from the largest down: with whole words as long as one can read them.
template <class Fit> float LargestThatFits(float largest, Fit fits) {
    for (float size = largest; size >= std::min(largest, comfortable); --size)
        if (fits(size, false)) return size;
    for (float size = largest; size > readable; --size)
        if (fits(size, true)) return size;
    return readable;
}

} // namespace

float SizeHintToFit(std::string_view hint, const platform::TextStyle& style, platform::Vec2 room, float largest) {
    const TriedClue clue(hint, style);
    return LargestThatFits(largest, [&](float size, bool mayPart) {
        const auto height = clue.HeightIn(room.x, size, mayPart);
        return height && *height <= room.y - 2 * margin;
    });
}

SharedRoom FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                       platform::Vec2 room, float largest) {
    const TriedClue first(upper, style), second(lower, style);
    float upperHeight = room.y / 2;
    const float size = LargestThatFits(largest, [&](float tried, bool mayPart) {
        const auto above = first.HeightIn(room.x, tried, mayPart), below = second.HeightIn(room.x, tried, mayPart);
        if (!above || !below) return false;
        const float spare = room.y - *above - *below;
        upperHeight = *above + spare / 2;
        return spare >= 3 * margin;
    });
    return {size, upperHeight};
}

} // namespace client
