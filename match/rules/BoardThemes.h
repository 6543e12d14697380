#pragma once

#include "platform/core/Colour.h"

#include <optional>
#include <string>

namespace game {
class EntityTemplate;
}

namespace client {

/// How a board with a theme looks: the cells of its themed words, and the picture in the corner.
struct BoardTheme {
    platform::Colour TileColour, Colour; // the latter lies behind the board
    std::string Icon, Name;
};

/// The feature that deals boards with themes answers. None for plain ones.
inline std::optional<BoardTheme> (*FindBoardTheme)(const std::string& theme) =
    [](const std::string&) -> std::optional<BoardTheme> { return std::nullopt; };

struct Match;
/// The season whose decorations lie on the board and count; null for none. Matches of a mode have no part in it.
const game::EntityTemplate* FindSeason(const Match& match);

} // namespace client
