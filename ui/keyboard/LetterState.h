#pragma once

namespace game {

/// What the guesses have shown about a letter, from the worst result to the best. `Default` means that nothing is known
/// yet.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
