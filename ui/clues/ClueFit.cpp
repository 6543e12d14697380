#include "ui/clues/ClueFit.h"

#include "platform/draw/TextLayout.h"
#include "ui/UIUtils.h"

#include <boost/algorithm/string/erase.hpp>

namespace client {

namespace {

constexpr float comfortable = 32; // the smallest cells are drawn at three quarters
constexpr float readable = 12;
constexpr float capital = .72f; // of the size: clues have nothing but capitals
constexpr float margin = 7;     // above and below

/// What its letters take in height. Nothing when a word is wider than the room, or torn.
std::optional<float> HeightOf(const std::string& text, platform::TextStyle style, float size, float width) {
    style.size = size;
    style.smallest = 0;
    const auto layout = platform::TextLayout::Make(text, style, {width, 0});
    if (layout->Size().x > width) return {};
    const auto characters = layout->Characters();
    for (size_t i = 1; i < characters.size(); ++i) {
        const auto &before = characters[i - 1], &next = characters[i];
        if (next.word >= 0 && next.word == before.word && next.line != before.line && before.code != '-') return {};
    }
    return layout->Lines().back().baseline - layout->Lines().front().baseline + capital * size;
}

std::string WithoutMarks(std::string_view hint) { return boost::erase_all_copy(std::string(hint), "#"); }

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
    const std::string whole = PrepareHint(WithoutMarks(hint)), parted = PrepareHint(std::string(hint));
    return LargestThatFits(largest, [&](float size, bool mayPart) {
        const auto height = HeightOf(mayPart ? parted : whole, style, size, room.x);
        return height && *height <= room.y - 2 * margin;
    });
}

SharedRoom FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                       platform::Vec2 room, float largest) {
    const std::string whole[] = {PrepareHint(WithoutMarks(upper)), PrepareHint(WithoutMarks(lower))};
    const std::string parted[] = {PrepareHint(std::string(upper)), PrepareHint(std::string(lower))};
    float upperHeight = room.y / 2;
    const float size = LargestThatFits(largest, [&](float tried, bool mayPart) {
        const auto& texts = mayPart ? parted : whole;
        const auto above = HeightOf(texts[0], style, tried, room.x), below = HeightOf(texts[1], style, tried, room.x);
        if (!above || !below) return false;
        const float spare = room.y - *above - *below;
        upperHeight = *above + spare / 2;
        return spare >= 3 * margin;
    });
    return {size, upperHeight};
}

} // namespace client
