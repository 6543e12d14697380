#pragma once

#include "match/rules/TurnScoring.h"

namespace client {
class Random;
}

namespace game {

class BotDifficultyComponent;

struct BotMove {
    std::vector<Placement> letters;
    int points = 0;
    std::vector<std::string> trashed; // letters that the bot puts back into the bag
    std::vector<std::string>
        newTray; // new contents of the tray, drawn before the move; empty if the bot keeps its tray
};

/// Returns a log line, such as "Bot played 2 tiles; C A Trashed; Swap;".
std::string Describe(const BotMove& move);

struct BotRules {
    bool onlyWords = false;
    /// Whether the bot prefers long moves first and short moves later: at least four letters until the board is 80 %
    /// full, then at most two.
    bool slowsDownAsBoardFills = false;
};

/// Chooses the bot's move; none if nothing can be placed.
std::optional<BotMove> ChooseDifficultyMove(const QuibbletGameState& state, std::int64_t bot,
                                            const BotDifficultyComponent& difficulty, const BotRules& rules,
                                            client::Random& random);

} // namespace game
