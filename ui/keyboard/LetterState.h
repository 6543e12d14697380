#pragma once

namespace game {

/// What is known of a letter. What is known only ever grows.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
