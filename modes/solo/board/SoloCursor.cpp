#include "modes/solo/board/SoloCursor.h"

namespace client {

using game::CellAt;
using game::CellsOf;
using game::SoloBoard;

namespace {

bool IsCellEmpty(const SoloBoard& board, int cell) { return CellAt(board, cell).entered_letter().empty(); }

int ClueOf(const game::SoloCell& cell, bool isVertical) {
    return isVertical ? cell.hint_id_vertical() : cell.hint_id_horizontal();
}

int WrapClueIndex(const SoloBoard& board, int hint) {
    return (hint % board.hints_size() + board.hints_size()) % board.hints_size();
}

} // namespace

void SoloCursor::Select(int newHint, int newCell) {
    hint = newHint;
    cell = newCell;
}

void SoloCursor::SelectAt(const SoloBoard& board, int newHint, size_t position) {
    const auto cells = CellsOf(board, board.hints(newHint));
    Select(newHint, cells[std::min(position, cells.size() - 1)]);
}

void SoloCursor::SelectInitialClue(const SoloBoard& board) {
    for (int clue = 0; clue < board.hints_size(); ++clue)
        for (const int candidate : CellsOf(board, board.hints(clue)))
            if (IsCellEmpty(board, candidate)) return Select(clue, candidate);
    SelectAt(board, 0, 0);
}

void SoloCursor::SelectNextClue(const SoloBoard& board, int direction) {
    for (int step = 1; step < board.hints_size(); ++step) {
        const int next = WrapClueIndex(board, hint + direction * step);
        if (board.hints(next).is_solved()) continue;
        for (const int candidate : CellsOf(board, board.hints(next)))
            if (IsCellEmpty(board, candidate)) return Select(next, candidate);
    }
    SelectAt(board, WrapClueIndex(board, hint + direction), 0);
}

void SoloCursor::SwitchDirection(const SoloBoard& board) {
    if (const int crossingClue = ClueOf(CellAt(board, cell), !board.hints(hint).is_vertical()); crossingClue >= 0)
        hint = crossingClue;
}

void SoloCursor::TapCell(const SoloBoard& board, int index) {
    const auto& tapped = CellAt(board, index);
    const bool isVertical = board.hints(hint).is_vertical();
    const int sameDirectionClue = ClueOf(tapped, isVertical), crossingClue = ClueOf(tapped, !isVertical);
    if (tapped.is_hint_cell()) {
        const int chosen = sameDirectionClue < 0 || (sameDirectionClue == hint && crossingClue >= 0)
                               ? crossingClue
                               : sameDirectionClue;
        if (chosen >= 0) SelectAt(board, chosen, 0);
        return;
    }
    if (tapped.correct_letter().empty()) return;
    if (index == cell) return SwitchDirection(board);
    for (const int startingClue : {tapped.hint_id_vertical(), tapped.hint_id_horizontal()})
        if (startingClue >= 0 && CellsOf(board, board.hints(startingClue)).front() == index)
            return Select(startingClue, index);
    if (sameDirectionClue >= 0 || crossingClue >= 0)
        Select(sameDirectionClue >= 0 ? sameDirectionClue : crossingClue, index);
}

void SoloCursor::MoveToNextCell(const SoloBoard& board) {
    const auto cells = CellsOf(board, board.hints(hint));
    const auto current = std::ranges::find(cells, cell);
    const auto isEmpty = [&](int candidate) { return IsCellEmpty(board, candidate); };
    auto next = std::find_if(current, cells.end(), isEmpty);
    if (next == cells.end()) next = std::find_if(cells.begin(), current, isEmpty);
    if (next != cells.end() && next != current) return Select(hint, *next);
    const bool isLast = current == cells.end() || current + 1 == cells.end();
    if (isLast || !game::IsFull(board))
        SelectNextClue(board, 1);
    else
        Select(hint, current[1]); // the board has no empty cell, so moves to the next cell
}

std::optional<int> SoloCursor::MoveBackToClear(const SoloBoard& board) {
    const auto canClear = [&](int candidate) {
        return !IsCellEmpty(board, candidate) && !CellAt(board, candidate).islocked();
    };
    if (canClear(cell)) return cell;
    const auto cells = CellsOf(board, board.hints(hint));
    const auto current = std::ranges::find(cells, cell);
    if (current == cells.begin() || current == cells.end()) {
        SelectAt(board, WrapClueIndex(board, hint - 1), std::string::npos);
        return std::nullopt;
    }
    cell = current[-1];
    return canClear(cell) ? std::optional(cell) : std::nullopt;
}

} // namespace client
