#pragma once

#include "match/rules/BotTurn.h"
#include "services/social/QuibbletPendingBotTurn.h"

namespace game {

/// The difficulty record that a computer opponent plays by, 0 for the plain bot. Beginners meet a very easy one.
/// `curatedMatch` counts the hand-made first boards, -1 outside them; `earlyEasyBots` is the variant of
/// "very_easy_early_bots".
int ChooseBotDifficulty(int ofMatch, int curatedMatch, int earlyEasyBots, int matchesStarted);
/// Whether the bot also paces its turns by how full the board is.
bool EasesOff(int difficulty, int earlyEasyBots);

struct BotReplyTexts {
    std::string playerName;
    std::string botName;
    bool isStakesMatch = false;
};

/// The computer's answer to the player's turn, which the state already has. It becomes visible after the delay.
client::QuibbletPendingBotTurn GenerateBotTurn(const QuibbletGameState& state, BotTurnRules rules,
                                               const QuibbletTurn& playerTurn, std::chrono::seconds delay, Time now,
                                               const BotReplyTexts& texts, client::Random& random);

/// A state as the match service stores it.
std::string ToJson(const QuibbletGameState& state);

} // namespace game
