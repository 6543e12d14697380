#pragma once

namespace game {

/// What the player knows about a letter. `Default` means that nothing is known yet. The other states are in ascending
/// order, and a key shows the highest state that its letter has had.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
