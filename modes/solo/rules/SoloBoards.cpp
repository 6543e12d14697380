#include "modes/solo/rules/SoloBoards.h"

namespace game {

namespace {

constexpr int maxGridSize = 40;

bool IsOnGrid(const SoloBoard& board, const QuibbletHint& hint) {
    const int letters = int(LettersOf(hint.answer()).size());
    const Cell last = LetterCell(hint, letters);
    return letters > 0 && hint.row() >= 0 && hint.col() >= 0 && last.row < board.rows() && last.col < board.cols();
}

} // namespace

const SoloBoard* FindSoloBoard(const Player& player, SoloBoardId id) {
    if (id.type == SoloBoard::SoloJourney)
        return player.solo_journey_state().has_game_state() ? &player.solo_journey_state().game_state() : nullptr;
    if (id.type == SoloBoard::ProgressionQuest)
        return player.progression_quest_state().has_sologamestate() ? &player.progression_quest_state().sologamestate()
                                                                    : nullptr;
    const auto& days = player.solo_game_state().day_states();
    const auto board = days.find(id.day);
    return board == days.end() ? nullptr : &board->second;
}
SoloBoard* FindSoloBoard(Player& player, SoloBoardId id) {
    return const_cast<SoloBoard*>(FindSoloBoard(std::as_const(player), id));
}

const SoloBoard* FindSoloBoardToShow(LivePlayer& player, SoloBoardId id) {
    const auto* board = FindSoloBoard(std::as_const(player.record), id);
    const auto& finished = player.Get<FinishedSoloBoard>().board;
    const bool isFinished = finished.is_complete() && finished.type() == id.type && id.type != SoloBoard::Normal;
    return board || !isFinished ? board : &finished;
}

bool IsValidSoloBoard(const SoloBoard& board) {
    if (board.rows() < 2 || board.cols() < 2 || board.rows() > maxGridSize || board.cols() > maxGridSize) return false;
    if (board.cell_states_size() != board.rows() * board.cols() || board.hints().empty()) return false;
    for (int i = 0; i < board.cell_states_size(); ++i) {
        const auto cell = board.cell_states().find(i);
        if (cell == board.cell_states().end()) return false;
        const int across = cell->second.hint_id_horizontal(), down = cell->second.hint_id_vertical();
        if (std::min(across, down) < -1 || std::max(across, down) >= board.hints_size()) return false;
        if (std::max(across, down) < 0 && !cell->second.correct_letter().empty()) return false;
    }
    return std::ranges::all_of(board.hints(), [&](const auto& hint) { return IsOnGrid(board, hint); });
}

int GridCoordToCellIndex(int row, int col, int width) { return col + row * width; }

std::vector<int> CellsOf(const SoloBoard& board, const QuibbletHint& hint) {
    std::vector<int> cells;
    for (int i = 1; i <= int(LettersOf(hint.answer()).size()); ++i) {
        // The answer begins in the cell after the clue, so its letters count from 1.
        const Cell letterCell = LetterCell(hint, i);
        cells.push_back(GridCoordToCellIndex(letterCell.row, letterCell.col, board.cols()));
    }
    return cells;
}

const SoloCell& CellAt(const SoloBoard& board, int index) {
    const auto cell = board.cell_states().find(index);
    return cell == board.cell_states().end() ? SoloCell::default_instance() : cell->second;
}

int CountFillableCells(const SoloBoard& board) {
    return int(std::ranges::count_if(board.cell_states(),
                                     [](const auto& cell) { return !cell.second.correct_letter().empty(); }));
}

bool IsFull(const SoloBoard& board) { return board.cells_filled() >= board.num_fillable_cells(); }

std::string GetLocale(const SoloBoard& board) { return board.locale().empty() ? "en-US" : board.locale(); }

} // namespace game
