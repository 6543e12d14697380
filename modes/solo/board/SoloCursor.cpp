#include "modes/solo/board/SoloCursor.h"

namespace client {

using game::CellAt;
using game::CellsOf;
using game::SoloBoard;

namespace {

bool IsGap(const SoloBoard& board, int cell) { return CellAt(board, cell).entered_letter().empty(); }

int ClueOf(const game::SoloCell& cell, bool isVertical) {
    return isVertical ? cell.hint_id_vertical() : cell.hint_id_horizontal();
}

int Wrap(const SoloBoard& board, int hint) {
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
    hint = board.hints_size() - 1;
    SelectNextClue(board, 1);
}

void SoloCursor::SelectNextClue(const SoloBoard& board, int direction) {
    for (int step = 1; step < board.hints_size(); ++step) {
        const int next = Wrap(board, hint + direction * step);
        if (board.hints(next).is_solved()) continue;
        for (const int candidate : CellsOf(board, board.hints(next)))
            if (IsGap(board, candidate)) return Select(next, candidate);
    }
    SelectAt(board, Wrap(board, hint + direction), 0);
}

void SoloCursor::TurnDirection(const SoloBoard& board) {
    if (const int other = ClueOf(CellAt(board, cell), !board.hints(hint).is_vertical()); other >= 0) hint = other;
}

void SoloCursor::TapCell(const SoloBoard& board, int index) {
    const auto& tapped = CellAt(board, index);
    const bool isVertical = board.hints(hint).is_vertical();
    const int same = ClueOf(tapped, isVertical), other = ClueOf(tapped, !isVertical);
    if (tapped.is_hint_cell()) {
        const int chosen = same < 0 || (same == hint && other >= 0) ? other : same;
        if (chosen >= 0) SelectAt(board, chosen, 0);
        return;
    }
    if (tapped.correct_letter().empty()) return;
    if (index == cell) return TurnDirection(board);
    for (const int begins : {tapped.hint_id_vertical(), tapped.hint_id_horizontal()})
        if (begins >= 0 && CellsOf(board, board.hints(begins)).front() == index) return Select(begins, index);
    if (same >= 0 || other >= 0) Select(same >= 0 ? same : other, index);
}

void SoloCursor::MoveToNextCell(const SoloBoard& board) {
    const auto cells = CellsOf(board, board.hints(hint));
    const auto here = std::ranges::find(cells, cell);
    const auto isGap = [&](int candidate) { return IsGap(board, candidate); };
    auto next = std::find_if(here, cells.end(), isGap);
    if (next == cells.end()) next = std::find_if(cells.begin(), here, isGap);
    if (next != cells.end() && next != here) return Select(hint, *next);
    const bool isLast = here == cells.end() || here + 1 == cells.end();
    if (isLast || !game::IsFull(board))
        SelectNextClue(board, 1);
    else
        Select(hint, here[1]); // a full board has no empty cell to move to
}

std::optional<int> SoloCursor::GoBack(const SoloBoard& board) {
    const auto canClear = [&](int candidate) {
        return !IsGap(board, candidate) && !CellAt(board, candidate).islocked();
    };
    if (canClear(cell)) return cell;
    const auto cells = CellsOf(board, board.hints(hint));
    const auto here = std::ranges::find(cells, cell);
    if (here == cells.begin() || here == cells.end()) {
        SelectAt(board, Wrap(board, hint - 1), std::string::npos);
        return std::nullopt;
    }
    cell = here[-1];
    return canClear(cell) ? std::optional(cell) : std::nullopt;
}

} // namespace client
