#pragma once

namespace game {

/// What the player knows about a letter. The first three states are ordered from least to most known. A key shows the
/// highest state that its letter has had.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
