#pragma once

#include "match/rules/TurnScoring.h"

namespace client {
class Random;
}

namespace game {

/// How many letters of its tray the plain computer opponent tries, after a player's turn that placed so many.
int CountPlainBotTries(const QuibbletGameState& state, std::int64_t bot, int lettersPlayerPlaced,
                       client::Random& random);
/// How many letters the computer tries in a turn that opens the match.
int CountOpeningTries(client::Random& random);

/// Puts the first letters of the bot's tray on random cells that wait for them. A letter that fits nowhere uses up its
/// try.
std::vector<Placement> ChoosePlainBotMove(const QuibbletGameState& state, std::int64_t bot, int tries,
                                          client::Random& random);

} // namespace game
