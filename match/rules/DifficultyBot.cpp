#include "match/rules/DifficultyBot.h"

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "match/rules/BotMoveList.h"
#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log generatorLog("game.BotTurnGenerator");

/// Draws a new tray for the bot. `pool` contains the letters of the bag and of the bot's old tray.
class TrayDraw {
public:
    TrayDraw(const BotBoard& board, std::vector<std::string> pool, client::Random& random)
        : board(board), pool(std::move(pool)), random(random) {}

    std::vector<std::string> Run(const BotDifficultyStealConfig& config) {
        const bool wantsBonus = random.NextDouble() < config.bonus_letter_chance();
        const bool wantsMultiplier = random.NextDouble() < config.mult_letter_chance();
        if (wantsBonus) TakeLetterForCell([](auto& cell) { return cell.bonus != 0; });
        if (wantsMultiplier) TakeLetterForCell([](auto& cell) { return cell.multiplier != 0; });
        if (config.solve_hint_chance() > 0 && random.NextDouble() <= config.solve_hint_chance())
            TakeWords(config.max_letters_solve_hint());
        while (tray.size() < TraySize && !pool.empty()) MoveToTray(pool[random.Next(int(pool.size()))]);
        return std::move(tray);
    }

private:
    void MoveToTray(std::string letter) {
        pool.erase(std::ranges::find(pool, letter));
        tray.push_back(std::move(letter));
    }

    template <class Condition> void TakeLetterForCell(Condition condition) {
        const auto cell = std::ranges::find_if(
            board.cells, [&](auto& cell) { return condition(cell) && std::ranges::count(pool, cell.letter) > 0; });
        if (cell != board.cells.end()) MoveToTray(cell->letter);
    }

    /// Moves the missing letters of random words to the tray. Only chooses words that lack at most `maxLetters`
    /// letters. Never chooses a word of four or more letters that is still empty.
    void TakeWords(int maxLetters) {
        std::vector<const BotBoard::Word*> candidates;
        for (const auto& word : board.words) {
            const int openCount = int(word.openCells.size());
            const bool isPartlyFilled = openCount < word.length;
            if (openCount > 0 && openCount <= maxLetters && (openCount < 4 || isPartlyFilled))
                candidates.push_back(&word);
        }
        client::Shuffle(candidates, random);

        // Cells whose letter is already in the tray. If two words cross in a cell, its letter is needed only once.
        std::set<int> usedCells;
        for (const auto* word : candidates) {
            std::vector<std::string> letters;
            for (const int cell : word->openCells)
                if (!usedCells.contains(cell)) letters.push_back(board.cells[cell].letter);
            if (tray.size() + letters.size() > TraySize || !IsInPool(letters)) continue;
            usedCells.insert(word->openCells.begin(), word->openCells.end());
            for (auto& letter : letters) MoveToTray(std::move(letter));
        }
    }

    bool IsInPool(const std::vector<std::string>& letters) const {
        return std::ranges::all_of(letters, [&](auto& letter) {
            return std::ranges::count(letters, letter) <= std::ranges::count(pool, letter);
        });
    }

    const BotBoard& board;
    std::vector<std::string> pool;
    client::Random& random;
    std::vector<std::string> tray;
};

bool PrefersSpecialCells(const BotDifficultyComponent& difficulty) {
    const auto prefers = [](BotBonusUsageType usage) { return usage == UseRightAway || usage == UseToSolve; };
    return prefers(difficulty.bonus_usage_type()) || prefers(difficulty.multiply_usage_type());
}

/// Removes the moves that use multiplier or bonus cells. Returns the letters that the longest remaining move does not
/// use; the bot puts them back into the bag. Does nothing if no move would remain.
std::vector<std::string> AvoidSpecialCells(std::vector<PossibleMove>& moves, const BotBoard& board,
                                           std::vector<std::string> tray) {
    if (std::ranges::none_of(moves, &PossibleMove::IsPlain)) return {};
    std::erase_if(moves, [](auto& move) { return !move.IsPlain(); });
    for (const int cell : std::ranges::max_element(moves, {}, &PossibleMove::size)->Cells())
        tray.erase(
            std::ranges::find_if(tray, [&](auto& letter) { return IsSameLetter(letter, board.cells[cell].letter); }));
    return tray;
}

void FilterMovesByBoardFill(std::vector<PossibleMove>& moves, float filledShare) {
    constexpr float nearlyFull = 0.8f;
    const auto isSuitable = [&](const PossibleMove& move) {
        return filledShare > nearlyFull ? move.size <= 2 : filledShare < nearlyFull ? move.size >= 4 : true;
    };
    if (std::ranges::any_of(moves, isSuitable)) std::erase_if(moves, std::not_fn(isSuitable));
}

/// Keeps the moves on bonus cells, followed by those on multiplier cells that suit `multiplierUsage`. Returns the
/// number of moves on bonus cells, because PickMove ranks them separately. If there are no moves of either kind, keeps
/// other moves and returns their number.
size_t KeepSpecialCellMoves(std::vector<PossibleMove>& moves, BotBonusUsageType multiplierUsage) {
    std::vector<PossibleMove> preferred;
    for (const auto& move : moves)
        if (move.bonuses > 0) preferred.push_back(move);
    const size_t bonusMoveCount = preferred.size();
    for (const auto& move : moves)
        if (move.multipliers > 0 &&
            (multiplierUsage == UseRightAway || (multiplierUsage == UseToSolve && move.solvesWord)))
            preferred.push_back(move);
    if (!preferred.empty()) {
        moves = std::move(preferred);
        return bonusMoveCount;
    }
    const auto usesMultiplier = [](auto& move) { return move.multipliers > 0; };
    if (multiplierUsage == UseToSolve && !std::ranges::all_of(moves, usesMultiplier))
        std::erase_if(moves, usesMultiplier); // saves multipliers for later moves that complete a word
    return moves.size();
}

/// Returns a random index of a list with `size` elements. `from` and `to` limit the range, as fractions of the list's
/// length.
int PickBetween(size_t size, float from, float to, client::Random& random) {
    const int last = int(size) - 1;
    const int low = int(std::nearbyint(from * float(last)));
    const int high = last - int(std::nearbyint((1 - to) * float(last)));
    return std::clamp(random.Next(low, std::max(low, high) + 1), 0, last);
}

/// Chooses the bot's next move. The difficulty sets how often the bot tries to take the lead.
PossibleMove PickMove(std::vector<PossibleMove> moves, int pointsBehind, const BotDifficultyComponent& difficulty,
                      bool prefersSpecialCells, client::Random& random) {
    const auto takesLead = [&](const PossibleMove& move) { return move.points > pointsBehind; };
    const bool wantsLead = random.Next(1, 101) <= difficulty.pick_winning_move_chance();
    if (wantsLead && std::ranges::none_of(moves, takesLead)) return std::ranges::max(moves, {}, &PossibleMove::points);
    if (!wantsLead && std::ranges::all_of(moves, takesLead)) return std::ranges::min(moves, {}, &PossibleMove::points);

    std::erase_if(moves, [&](auto& move) { return takesLead(move) != wantsLead; });
    const size_t firstPartSize =
        prefersSpecialCells ? KeepSpecialCellMoves(moves, difficulty.multiply_usage_type()) : moves.size();
    const int pickedIndex = wantsLead ? PickBetween(moves.size(), difficulty.winning_move_range_min(),
                                                    difficulty.winning_move_range_max(), random)
                                      : PickBetween(moves.size(), difficulty.losing_move_range_min(),
                                                    difficulty.losing_move_range_max(), random);
    // Finds the picked move without sorting, since sorting tens of thousands of moves would take longer.
    const auto firstPartEnd = moves.begin() + firstPartSize, pickedMove = moves.begin() + pickedIndex;
    std::ranges::nth_element(pickedMove < firstPartEnd ? moves.begin() : firstPartEnd, pickedMove,
                             pickedMove < firstPartEnd ? firstPartEnd : moves.end(), {}, &PossibleMove::points);
    return *pickedMove;
}

} // namespace

std::string Describe(const BotMove& move) {
    std::string text = fmt::format("Bot played {} tiles;", move.letters.size());
    for (const auto& placement : move.letters) text += ' ' + placement.letter;
    text += " Trashed;";
    for (const auto& letter : move.trashed) text += ' ' + letter;
    text += " Swap;";
    for (const auto& letter : move.newTray) text += ' ' + letter;
    return text;
}

std::optional<BotMove> ChooseDifficultyMove(const QuibbletGameState& state, std::int64_t botId,
                                            const BotDifficultyComponent& difficulty, const BotRules& rules,
                                            client::Random& random) {
    const auto* bot = FindPlayer(state, botId);
    const auto* player = FindOpponent(state, botId);
    if (!bot || !player) return {};

    BotMove result;
    const BotBoard board(state, rules.onlyWords);
    auto tray = TrayLetters(*bot);
    if (difficulty.has_steal_config() && int(tray.size()) + state.remaining_letters_size() > TraySize) {
        std::vector<std::string> pool(state.remaining_letters().begin(), state.remaining_letters().end());
        pool.insert(pool.end(), tray.begin(), tray.end());
        tray = result.newTray = TrayDraw(board, std::move(pool), random).Run(difficulty.steal_config());
    }

    // When few letters are left, this may be the bot's last turn. At some difficulties, the bot must then place all
    // letters of its tray.
    const bool mustEmptyTray =
        !difficulty.allow_last_turn_spill() && state.remaining_letters_size() + CountHeldLetters(*player) <= TraySize;
    auto moves = ListMoves(board, tray);
    if (mustEmptyTray) std::erase_if(moves, [&](auto& move) { return move.size < int(tray.size()); });
    if (moves.empty()) {
        generatorLog.Error("No valid moves for the bot to take");
        return {};
    }
    const bool avoidsSpecialCells = difficulty.bonus_usage_type() == Trash || difficulty.multiply_usage_type() == Trash;
    if (avoidsSpecialCells && !mustEmptyTray) result.trashed = AvoidSpecialCells(moves, board, tray);
    if (rules.slowsDownAsBoardFills) FilterMovesByBoardFill(moves, board.filledShare);

    const auto move = PickMove(std::move(moves), player->score() - bot->score(), difficulty,
                               !mustEmptyTray && PrefersSpecialCells(difficulty), random);
    result.points = move.points;
    for (const int cell : move.Cells()) result.letters.push_back({board.cells[cell].letter, board.cells[cell].cell});
    return result;
}

} // namespace game
