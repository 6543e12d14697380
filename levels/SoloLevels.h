#pragma once

namespace game {

/// Converts a crossword for two players to a solo one. The grid has one more row at the top and one more column on the
/// left, so that it includes all clue cells. Across words come first. Logs an error and returns none if a word or its
/// clue is outside.
std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword);

/// Converts to capitals, whatever the language, so that boards are the same on every device.
std::string ToBoardLetters(std::string_view letters);

} // namespace game
