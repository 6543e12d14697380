#pragma once

#include "platform/core/Colour.h"

#include <optional>
#include <string>

namespace game {
class EntityTemplate;
}

namespace client {

/// The look of a themed board: the colour of the cells of its themed words, the background colour, and the picture in
/// the corner.
struct BoardTheme {
    platform::Colour TileColour, Colour; // `Colour` is the background
    std::string Icon, Name;
};

/// Returns the look of this theme; none if there is no such theme. The feature "themed daily match" sets this function.
inline std::optional<BoardTheme> (*FindBoardTheme)(const std::string& theme) =
    [](const std::string&) -> std::optional<BoardTheme> { return std::nullopt; };

struct Match;
/// Returns the season whose decorations players can collect in the match; null if there is none.
const game::EntityTemplate* FindSeason(const Match& match);

} // namespace client
