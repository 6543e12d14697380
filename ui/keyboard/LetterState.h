#pragma once

namespace game {

/// What the player knows about a letter. The first three are in rising order, and a key keeps the highest one.
enum class WordlyLetterState { NotUsed, InWord, Correct, Default };
using WordlyLetterStates = std::vector<WordlyLetterState>;

} // namespace game
