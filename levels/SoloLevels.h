#pragma once

namespace game {

/// Converts a crossword to a new board for solo mode. Returns none if a word or its clue does not fit into the grid.
std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword);

/// Converts letters to capitals by the same rules in every language, so that boards are the same on every device.
std::string ToBoardLetters(std::string_view letters);

} // namespace game
