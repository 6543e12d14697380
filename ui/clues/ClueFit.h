#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/TextStyle.h"

namespace client {

/// A clue as its cell shows it.
struct FittedHint {
    std::string text;
    float size;
};
/// In the largest size, up to the given one, at which the clue keeps to its room with each word in one piece. Where
/// that would be hard to read on the largest boards, words are parted at their own marks: those alone that save a line.
FittedHint SizeHintToFit(std::string_view hint, const platform::TextStyle& style, platform::Vec2 room, float largest);

/// Two clues in one cell have the same size, and each the height that its lines need.
struct SharedRoom {
    std::string upper, lower;
    float size, upperHeight;
};
SharedRoom FitTwoHints(std::string_view upper, std::string_view lower, const platform::TextStyle& style,
                       platform::Vec2 room, float largest);

} // namespace client
