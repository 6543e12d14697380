#pragma once

namespace game {

/// A crossword for one of a crossword for two: the same words and clues on a grid with a row more above and a column
/// more on the left, in which every clue has a cell of its own. Across words come first. None, and logged, when a word
/// or its clue lies outside.
std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword);

/// In capitals, by no language's own rules: boards are the same on every device.
std::string ToBoardLetters(std::string_view letters);

// --- Which board comes next. Each player walks through all boards of a size in an order of his own, so that none comes
// back before he has seen them all. His flag tells how far he is; boards that are added later take their places in it.

/// `recent`, which he knows from matches, come only when nothing else is left. Empty without candidates.
std::string NextSoloLevel(const std::set<std::string>& candidates, const std::vector<std::string>& recent,
                          const Player& player, const std::string& difficulty);
/// Notes that the player has begun the level. Goes together with what stores the board.
PlayerCommand CreateSoloLevelBegunCommand(const Player& player, const std::string& difficulty,
                                          const std::string& levelId);

} // namespace game
