#pragma once

#include "match/rules/TurnScoring.h"

namespace client {
class Random;
}

namespace game {

/// Returns how many letters a bot without a difficulty tries to place in this turn. The number is random, and tends to
/// be higher if the player has just placed four or five letters. In the first two turns, it is always four. Near the
/// end of the match, the bot tries its whole tray.
int CountPlainBotTries(const QuibbletGameState& state, std::int64_t bot, int lettersPlayerPlaced,
                       client::Random& random);
/// Returns how many letters a bot tries to place if it has the first turn of the match: three to five, at random.
int CountOpeningTries(client::Random& random);

/// Chooses random matching cells for the first `tries` letters of the bot's tray. A letter that fits nowhere uses up
/// its try.
std::vector<Placement> ChoosePlainBotMove(const QuibbletGameState& state, std::int64_t bot, int tries,
                                          client::Random& random);

} // namespace game
