#include "levels/Prefill.h"

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Tuning.h"

namespace game {

namespace {

constexpr double defaultShare = .33, largerShare = .6;
constexpr size_t shortWordLength = 5;

/// Returns the words whose clue does not share its cell with another clue. Words of up to five letters come first, in
/// random order. The longer ones follow, the shorter ones first.
std::vector<int> WordsToPrefill(const QuibbletGameState& state, client::Random& random) {
    std::vector<int> words;
    for (const auto& spot : ClueSpots(state))
        if (spot.across < 0 || spot.down < 0) words.push_back(std::max(spot.across, spot.down));
    client::Shuffle(words, random);
    std::ranges::stable_sort(
        words, {}, [&](int word) { return std::max(shortWordLength, LettersOf(state.hints(word).answer()).size()); });
    return words;
}

} // namespace

void PrefillBoard(QuibbletGameState& state, int letters, client::Random& random) {
    BoardGrid grid(state);
    const auto completesAWord = [&](Cell cell) {
        return std::ranges::any_of(grid.Find(cell)->words, [&](int word) {
            return std::ranges::none_of(grid.CellsOf(word),
                                        [&](Cell other) { return other != cell && grid.Find(other)->IsOpen(); });
        });
    };
    for (const int word : WordsToPrefill(state, random)) {
        auto cells = grid.CellsOf(word);
        client::Shuffle(cells, random);
        for (const Cell cell : cells) {
            if (letters <= 0) return;
            const auto& boardCell = *grid.Find(cell);
            if (!boardCell.IsOpen() || boardCell.multiplier || boardCell.bonus) continue;
            // If this letter would complete a word, or is not in the bag, continues with the next word.
            if (completesAWord(cell) || !TakeLetter(state, boardCell.letter)) break;
            auto& placed = *state.add_placed_letters();
            placed.set_player_id(-1);
            placed.set_tile_row(cell.row);
            placed.set_tile_col(cell.col);
            placed.set_placed_on_turn(1);
            grid.Fill(cell);
            --letters;
        }
    }
}

std::set<Cell> PrefilledCells(const QuibbletGameState& state) {
    std::set<Cell> cells;
    if (!state.is_prefilled()) return cells;
    // Leaves out letters that the computer has placed in a turn. They have the same player id as the letters that were
    // on the board from the start.
    for (const auto& letter : state.placed_letters())
        if (letter.player_id() == -1) cells.insert({letter.tile_row(), letter.tile_col()});
    for (const auto& turn : state.history())
        for (const auto& letter : turn.letters_placed()) cells.erase({letter.tile_row(), letter.tile_col()});
    return cells;
}

void PartiallyFillFtueGame(QuibbletGameState& state, const LivePlayer& player, client::Random& random) {
    double fillShare = defaultShare;
    const auto& fillPercentBySize = Tuning(player).ftue_curated_puzzle_fill_pct_by_size();
    if (const auto found = fillPercentBySize.find(state.difficulty()); found != fillPercentBySize.end())
        fillShare = found->second / 100.;
    if (GetExperimentVariant(player, ExperimentNames::FtueFilledMore) == 1) fillShare = largerShare;
    state.set_is_prefilled(true);
    PrefillBoard(state, int(state.rows() * state.cols() * fillShare), random);
}

} // namespace game
