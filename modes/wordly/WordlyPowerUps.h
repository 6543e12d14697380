#pragma once

#include "modes/wordly/WordlyManager.h"

namespace client {

using KnownLetters = std::map<std::string, game::WordlyLetterState>;

// Of the three power-ups, one marks a letter that is in the word, one removes two letters that are not, and one shows a
// letter at its position.

bool CanWordlyPowerUpHelp(int powerUpEtid, const WordlyActiveBoardWord& word, const KnownLetters& known,
                          const std::vector<std::string>& keys);
/// Returns the commands that apply the power-up to random letters; an empty list if the power-up would reveal nothing
/// new.
std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys);

} // namespace client
