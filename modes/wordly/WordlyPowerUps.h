#pragma once

#include "modes/wordly/WordlyManager.h"

namespace client {

using KnownLetters = std::map<std::string, game::WordlyLetterState>;

// There are three power-ups. The first marks a letter that occurs in the word, the second removes two letters that do
// not, and the third shows a letter at its correct position.

bool CanWordlyPowerUpHelp(int powerUpEtid, const WordlyActiveBoardWord& word, const KnownLetters& known,
                          const std::vector<std::string>& keys);
/// Returns the commands that apply the power-up to random letters; an empty list if the power-up would reveal nothing
/// new.
std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys);

} // namespace client
