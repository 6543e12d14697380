#pragma once

namespace game {

/// `Default` means that nothing is known yet; the other states are in ascending order.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
