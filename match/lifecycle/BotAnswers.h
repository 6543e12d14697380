#pragma once

#include "services/social/matches/MatchManager.h"

namespace client {

// Computer opponents of the service never play there: their turns are computed on the player's device.

/// What the computer will do about a turn that the state has already, and when. Nothing where gems are at stake: there
/// he lets the player win by time.
BotAnswer GenerateBotAnswer(const Match& match, const game::QuibbletGameState& state);
/// The opening move of a match that the computer began.
void TakeInitialBotTurn(const Match& match, game::QuibbletGameState& state);
/// A friendly line in the player's first matches with computers; mostly.
std::string GetInitialBotChat(std::int64_t bot);

} // namespace client
