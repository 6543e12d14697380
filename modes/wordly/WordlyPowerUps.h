#pragma once

#include "modes/wordly/WordlyManager.h"

namespace client {

using KnownLetters = std::map<std::string, game::WordlyLetterState>;

// Three ways to help a player with his word: one marks a letter of it, one strikes two others, one shows a letter in
// its place.

bool CanWordlyPowerUpHelp(int powerUpEtid, const WordlyActiveBoardWord& word, const KnownLetters& known,
                          const std::vector<std::string>& keys);
/// What the power-up would do now, drawn by lot; empty when there is nothing left for it to do.
std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys);

} // namespace client
