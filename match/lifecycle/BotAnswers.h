#pragma once

#include "services/social/matches/MatchManager.h"

namespace client {

// The service does not play for its bots: their turns are computed on the player's device.

/// Computes the bot's reply to the last turn of `state`, and the time at which the player sees the reply. Returns an
/// empty result if the opponent is not a bot or no turn was played yet.
BotAnswer GenerateBotAnswer(const Match& match, const game::QuibbletGameState& state);
/// Plays the opening move of a match that the bot begins.
void TakeInitialBotTurn(const Match& match, game::QuibbletGameState& state);
/// Returns a chat greeting from the bot; empty for no greeting. Bots can greet only in the player's first matches
/// against bots.
std::string GetInitialBotChat(std::int64_t bot);

} // namespace client
