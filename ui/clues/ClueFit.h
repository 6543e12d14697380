#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/TextStyle.h"

namespace client {

/// How large a clue may stand in its cell, and on how many lines.
struct ClueLimits {
    float largest, smallest;
    int lines;
};
constexpr ClueLimits simpleClue{30, 20, 3}, splitClue{28, 16, 2};
constexpr ClueLimits largerSimpleClue{50, 20, 3}, largerSplitClue{35, 16, 2}; // an experiment

/// The largest size at which the clue keeps to its room and its lines, and no word is parted but at its own marks. A
/// long clue gets one more line, and then becomes as small as it must: a torn word is worse to read than a small one.
float SizeHintToFit(std::string_view hint, platform::TextStyle style, platform::Vec2 room, const ClueLimits& limits);

} // namespace client
