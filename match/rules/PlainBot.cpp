#include "match/rules/PlainBot.h"

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log gameboardLog("client.QuibbletsGameboard");

/// A number of letters that the bot may try to place. The number of letters that the player has just placed decides
/// which of the tables below is used. A random number from 0 to 1 then selects the first row with a higher
/// `cumulativeChance`.
struct TriesWithChance {
    double cumulativeChance;
    int letters;
};
constexpr TriesWithChance afterFourLetters[] = {{0.1, 5}, {0.8, 4}, {0.95, 3}, {1, 2}};
constexpr TriesWithChance afterFiveLetters[] = {{0.1, 5}, {0.6, 4}, {1, 3}};
constexpr TriesWithChance afterOthers[] = {{0.3, 4}, {0.8, 3}, {0.95, 2}, {1, 1}};

std::span<const TriesWithChance> TriesAfter(int lettersPlayerPlaced) {
    if (lettersPlayerPlaced == 4) return afterFourLetters;
    if (lettersPlayerPlaced == 5) return afterFiveLetters;
    return afterOthers;
}

} // namespace

int CountPlainBotTries(const QuibbletGameState& state, std::int64_t bot, int lettersPlayerPlaced,
                       client::Random& random) {
    const auto* player = FindOpponent(state, bot);
    const int lettersInBag = state.remaining_letters_size();
    // Near the end of the match, the bot tries to place its whole tray.
    if (lettersInBag == 0 || lettersInBag + (player ? CountHeldLetters(*player) : 0) <= TraySize) return TraySize;
    if (state.history_size() < 2) return 4;
    const double randomValue = random.NextDouble();
    return std::ranges::find_if(TriesAfter(lettersPlayerPlaced),
                                [&](auto& chance) { return randomValue < chance.cumulativeChance; })
        ->letters;
}

int CountOpeningTries(client::Random& random) {
    if (random.NextDouble() > 0.8) return 5;
    return random.NextDouble() > 0.6 ? 4 : 3;
}

std::vector<Placement> ChoosePlainBotMove(const QuibbletGameState& state, std::int64_t bot, int tries,
                                          client::Random& random) {
    std::vector<Placement> move;
    const auto* player = FindPlayer(state, bot);
    if (!player) return move;
    BoardGrid grid(state);
    for (const auto& letter : TrayLetters(*player) | std::views::take(std::max(0, tries))) {
        const auto cells = grid.OpenCells(letter);
        if (cells.empty()) {
            gameboardLog.Error("Failed to take bot turn - couldn't place a letter");
            continue;
        }
        move.push_back({letter, client::PickRandom(cells, random)});
        grid.Fill(move.back().cell);
    }
    return move;
}

} // namespace game
