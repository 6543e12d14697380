#pragma once

#include "modes/wordly/WordlyManager.h"

namespace client {

using KnownLetters = std::map<std::string, game::WordlyLetterState>;

// Three power-ups: one marks a letter of the word, one removes two other letters, one shows a letter in its place.

bool CanWordlyPowerUpHelp(int powerUpEtid, const WordlyActiveBoardWord& word, const KnownLetters& known,
                          const std::vector<std::string>& keys);
/// Returns the commands for a random effect of the power-up; empty if it can do nothing more.
std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys);

} // namespace client
