#pragma once

namespace game {

/// Converts a crossword for two players to a solo one. The grid has one more row at the top and one more column on the
/// left, so that it includes all clue cells. Across words come first. Returns none and logs an error if a word or its
/// clue is outside the grid.
std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword);

/// Converts letters to capitals by the same rules in every language, so that boards are the same on every device.
std::string ToBoardLetters(std::string_view letters);

} // namespace game
