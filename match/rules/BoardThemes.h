#pragma once

#include "platform/core/Colour.h"

#include <optional>
#include <string>

namespace game {
class EntityTemplate;
}

namespace client {

/// The look of a themed board: the cells of its themed words, and the picture in the corner.
struct BoardTheme {
    platform::Colour TileColour, Colour; // `Colour` is the background
    std::string Icon, Name;
};

/// Hook of the feature that deals themed boards. Returns none for plain boards.
inline std::optional<BoardTheme> (*FindBoardTheme)(const std::string& theme) =
    [](const std::string&) -> std::optional<BoardTheme> { return std::nullopt; };

struct Match;
/// Returns the season whose decorations lie on the board and count; null for none. Matches of special modes have no
/// season.
const game::EntityTemplate* FindSeason(const Match& match);

} // namespace client
