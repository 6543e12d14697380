#pragma once

#include "platform/core/Colour.h"

#include <optional>
#include <string>

namespace client {

/// How a board with a theme looks: the cells of its themed words, and the picture in the corner.
struct BoardTheme {
    platform::Colour TileColour;
    std::string Icon;
};

/// The feature that deals boards with themes answers. None for plain ones.
inline std::optional<BoardTheme> (*FindBoardTheme)(const std::string& theme) =
    [](const std::string&) -> std::optional<BoardTheme> { return std::nullopt; };

} // namespace client
