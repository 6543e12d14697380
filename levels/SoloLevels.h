#pragma once

namespace game {

/// A crossword for one of a crossword for two: the same words and clues on a grid with a row more above and a column
/// more on the left, in which every clue has a cell of its own. Across words come first. None, and logged, when a word
/// or its clue lies outside.
std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword);

/// In capitals, by no language's own rules: boards are the same on every device.
std::string ToBoardLetters(std::string_view letters);

} // namespace game
