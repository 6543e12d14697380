#pragma once

#include "levels/LetterBag.h"
#include "match/rules/DifficultyBot.h"
#include "match/rules/TurnScoring.h"
#include "platform/core/Time.h"

namespace game {

/// The settings for a bot's turn. The board itself is passed separately.
struct BotTurnRules {
    std::int64_t player = 0; // id of the local player
    std::int64_t bot = ComputerPlayerId;
    TrayFill fill;
    /// The settings of the bot's difficulty. If null, the bot places about as many letters as the player did in the
    /// last turn.
    const BotDifficultyComponent* difficulty = nullptr;
    bool slowsDownAsBoardFills = false;
    bool onlyWords = false;
    /// False on the board that teaches bonus cells, where only the player earns points for words.
    bool wordsEarnPoints = true;
    Time finishedOn;
};

/// Plays the bot's whole turn on `state` and returns the turn. A bot that can place nothing passes with an empty turn.
QuibbletTurn PlayBotTurn(QuibbletGameState& state, const BotTurnRules& rules, int lettersPlayerPlaced,
                         client::Random& random);
/// Plays the first turn of a match that the bot begins.
QuibbletTurn PlayOpeningTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random);
/// Places the correct letters on `cells`, as a tutorial prescribes, even if the bot's tray does not contain them.
QuibbletTurn PlayScriptedTurn(QuibbletGameState& state, const BotTurnRules& rules, std::span<const Cell> cells);

} // namespace game
