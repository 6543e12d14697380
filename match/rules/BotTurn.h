#pragma once

#include "levels/LetterBag.h"
#include "match/rules/DifficultyBot.h"
#include "match/rules/TurnScoring.h"
#include "platform/core/Time.h"

namespace game {

/// What a computer opponent's turn depends on besides the board.
struct BotTurnRules {
    std::int64_t player = 0; // the local one
    std::int64_t bot = ComputerPlayer;
    TrayFill fill;
    /// Null for the plain bot, which sizes its turn by the player's last one.
    const BotDifficultyComponent* difficulty = nullptr;
    bool easesOff = false;
    bool onlyWords = false;
    /// On the board that teaches the bonus cells only the player's words score.
    bool wordsScore = true;
    Time finishedOn;
};

/// Each plays a whole turn on the state and gives its record: tray, letters, words, score and history. A bot that can
/// place nothing passes with an empty turn.
QuibbletTurn PlayBotTurn(QuibbletGameState& state, const BotTurnRules& rules, int lettersPlayerPlaced,
                         client::Random& random);
/// The first turn of a match that the bot begins.
QuibbletTurn PlayOpeningTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random);
/// Letters that a tutorial wants to see, whatever the bot holds.
QuibbletTurn PlayScriptedTurn(QuibbletGameState& state, const BotTurnRules& rules, std::span<const Cell> cells);

} // namespace game
