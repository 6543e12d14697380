#pragma once

#include "match/rules/BotTurn.h"
#include "services/social/QuibbletPendingBotTurn.h"

namespace game {

/// Returns the content record id of the bot's difficulty; 0 for the default bot. The bot is very easy in the player's
/// first matches. Otherwise it has the `matchDifficulty`. `ftueMatchCount` is the result of GetFtueMatchCount.
int ChooseBotDifficulty(int matchDifficulty, int ftueMatchCount, int earlyEasyBotsVariant, int matchesStarted);
/// Whether the bot places many letters while the board is rather empty, and few once it is nearly full.
bool ShouldSlowDownAsBoardFills(int difficulty, int earlyEasyBotsVariant);

struct BotReplyContext {
    std::string playerName;
    std::string botName;
    bool isStakesMatch = false;
};

/// Plays the bot's next turn and returns it. `state` already contains the player's turn. The player sees the bot's turn
/// after `delay`.
client::QuibbletPendingBotTurn GenerateBotTurn(const QuibbletGameState& state, BotTurnRules rules,
                                               const QuibbletTurn& playerTurn, std::chrono::seconds delay, Time now,
                                               const BotReplyContext& context, client::Random& random);

/// Serializes a state as the match service stores it.
std::string ToJson(const QuibbletGameState& state);

} // namespace game
