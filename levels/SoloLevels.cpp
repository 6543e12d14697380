#include "levels/SoloLevels.h"

#include "app/util/Unicode.h"
#include "levels/BoardGrid.h"
#include "platform/core/Log.h"

#include <unicode/uchar.h>

namespace game {

namespace {

const platform::Log levelsLog("client.LevelCreatorManager");

/// The order of clues: first the across words by row, then the down words by column.
bool ComesBefore(const QuibbletHint& one, const QuibbletHint& other) {
    const auto key = [](const QuibbletHint& hint) {
        return hint.is_vertical() ? std::tuple(true, hint.col(), hint.row())
                                  : std::tuple(false, hint.row(), hint.col());
    };
    return key(one) < key(other);
}

/// Writes a word and its clue to the grid. Returns whether they fit.
bool SetCellStatesForHint(const QuibbletHint& hint, SoloQuibbletGameState& state) {
    const auto letters = LettersOf(hint.answer());
    if (hint.hint().empty() && hint.icon().empty()) levelsLog.Error("found bad hint, no icon or hint");
    const auto setHint = [&](SoloQuibbletGameCellState& cell) {
        if ((hint.is_vertical() ? cell.hint_id_vertical() : cell.hint_id_horizontal()) != -1)
            levelsLog.Error("override {} hint on cell index {}", hint.is_vertical() ? "vertical" : "horizontal",
                            cell.index());
        hint.is_vertical() ? cell.set_hint_id_vertical(hint.hint_id()) : cell.set_hint_id_horizontal(hint.hint_id());
    };
    for (int i = 0; i <= int(letters.size()); ++i) {
        const Cell position = LetterCell(hint, i);
        if (position.row < 0 || position.col < 0 || position.row >= state.rows() || position.col >= state.cols())
            return false;
        auto& cell = state.mutable_cell_states()->at(position.col + position.row * state.cols());
        setHint(cell);
        cell.set_is_hint_cell(i == 0);
        if (i > 0) cell.set_correct_letter(ToBoardLetters(letters[i - 1]));
    }
    return !letters.empty();
}

} // namespace

std::string ToBoardLetters(std::string_view letters) {
    auto text = client::ToUtf16(letters);
    for (char16_t& letter : text) letter = char16_t(u_toupper(letter));
    return client::ToUtf8(text);
}

std::optional<SoloQuibbletGameState> ToSoloGame(const QuibbletGameState& crossword) {
    SoloQuibbletGameState solo;
    solo.set_level_template_id(crossword.level_id());
    solo.set_rows(crossword.rows() + 1);
    solo.set_cols(crossword.cols() + 1);
    for (int i = 0; i < solo.rows() * solo.cols(); ++i) {
        auto& cell = (*solo.mutable_cell_states())[i];
        cell.set_index(i);
        cell.set_hint_id_vertical(-1);
        cell.set_hint_id_horizontal(-1);
    }
    *solo.mutable_hints() = crossword.hints();
    std::ranges::stable_sort(*solo.mutable_hints(), ComesBefore);
    for (int id = 0; id < solo.hints_size(); ++id) {
        auto& hint = *solo.mutable_hints(id);
        hint.set_hint_id(id);
        hint.set_is_solved(false);
        // Sets the position to that of the clue cell, which comes before the word's first letter. The solo board has an
        // additional first row and column for clue cells, so the first letter is now at (row + 1, col + 1).
        hint.is_vertical() ? hint.set_col(hint.col() + 1) : hint.set_row(hint.row() + 1);
        if (SetCellStatesForHint(hint, solo)) continue;
        levelsLog.Error("Level {} has no room for {}", crossword.level_id(), hint.answer());
        return std::nullopt;
    }
    return solo;
}

} // namespace game
