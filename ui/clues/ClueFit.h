#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/TextStyle.h"

namespace client {

/// The text of a clue as displayed, and its font size.
struct FittedHint {
    std::string text;
    float size;
};
/// Finds the largest font size, up to `maxSize`, at which the clue fits into `area`. A "#" in the clue marks a place
/// where a word may be broken.
FittedHint SizeHintToFit(std::string_view hint, const platform::TextStyle& style, platform::Vec2 area, float maxSize);

/// Two clues that share one cell. Both have the same font size, and each gets the height that its lines need.
struct TwoHintLayout {
    std::string upper, lower;
    float size, upperHeight;
};
TwoHintLayout FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                          platform::Vec2 area, float maxSize);

} // namespace client
