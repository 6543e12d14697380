#include "levels/BoardGrid.h"

#include "app/util/Unicode.h"
#include "levels/LetterBag.h"

#include <unicode/uchar.h>

namespace game {

std::vector<std::string> LettersOf(std::string_view answer) {
    std::vector<std::string> letters;
    for (const char16_t letter : client::ToUtf16(answer)) letters.push_back(client::ToUtf8({&letter, 1}));
    return letters;
}

bool IsSameLetter(std::string_view one, std::string_view other) {
    if (one == other) return true;
    if (one.size() != other.size()) return false;
    if (one.size() == 1) return u_toupper(one[0]) == u_toupper(other[0]);
    return std::ranges::equal(client::ToUtf16(one), client::ToUtf16(other), {}, u_toupper, u_toupper);
}

Cell LetterCell(const QuibbletHint& word, int letter) {
    return word.is_vertical() ? Cell{word.row() + letter, word.col()} : Cell{word.row(), word.col() + letter};
}

Cell ClueCell(const QuibbletHint& word) { return LetterCell(word, -1); }

std::vector<ClueSpot> ClueSpots(const QuibbletGameState& state) {
    std::vector<ClueSpot> spots;
    for (int i = 0; i < state.hints_size(); ++i) {
        const auto& word = state.hints(i);
        auto spot = std::ranges::find(spots, ClueCell(word), &ClueSpot::cell);
        if (spot == spots.end()) spot = spots.insert(spot, {ClueCell(word)});
        (word.is_vertical() ? spot->down : spot->across) = i;
    }
    return spots;
}

std::int64_t GetPlayerIdForSolvedTile(const QuibbletGameState& state, Cell cell, std::int64_t player) {
    for (const auto& letter : state.placed_letters()) {
        if (Cell{letter.tile_row(), letter.tile_col()} != cell) continue;
        const auto* opponent = FindOpponent(state, player);
        return letter.player_id() == ComputerPlayerId && opponent ? opponent->player_id() : letter.player_id();
    }
    return -1;
}

BoardGrid::BoardGrid(const QuibbletGameState& state)
    : rows(std::max(0, state.rows())), cols(std::max(0, state.cols())), cells(size_t(rows) * cols),
      words(state.hints_size()) {
    for (int word = 0; word < state.hints_size(); ++word) {
        const auto letters = LettersOf(state.hints(word).answer());
        for (int i = 0; i < int(letters.size()); ++i) {
            const Cell letterCell = LetterCell(state.hints(word), i);
            if (auto* cell = At(letterCell)) {
                cell->letter = letters[i];
                cell->words.push_back(word);
                words[word].push_back(letterCell);
            }
        }
    }
    for (const auto& letter : state.placed_letters()) Fill({letter.tile_row(), letter.tile_col()});
    for (const auto& item : state.multipliers())
        if (auto* cell = At({item.tile_row(), item.tile_col()})) cell->multiplier = item.multiplier_amount();
    for (const auto& item : state.bonuses())
        if (auto* cell = At({item.tile_row(), item.tile_col()})) cell->bonus = item.bonus_amount();
    for (const auto& item : state.seasonal_tiles())
        if (auto* cell = At({item.tile_row(), item.tile_col()})) cell->isSeasonal = true;
}

const BoardCell* BoardGrid::Find(Cell cell) const {
    if (cell.row < 0 || cell.row >= rows || cell.col < 0 || cell.col >= cols) return nullptr;
    return &cells[size_t(cell.row) * cols + cell.col];
}

bool BoardGrid::IsFilled(int word) const {
    return std::ranges::all_of(words[word], [&](Cell cell) { return Find(cell)->isFilled; });
}

std::vector<Cell> BoardGrid::OpenCells() const {
    std::vector<Cell> openCells;
    for (int i = 0; i < int(cells.size()); ++i)
        if (cells[i].IsOpen()) openCells.push_back({i / cols, i % cols});
    return openCells;
}

std::vector<Cell> BoardGrid::OpenCells(std::string_view letter) const {
    auto openCells = OpenCells();
    std::erase_if(openCells, [&](Cell cell) { return !IsSameLetter(Find(cell)->letter, letter); });
    return openCells;
}

int BoardGrid::CountFilled() const {
    return int(std::ranges::count_if(cells, [](auto& cell) { return cell.isFilled && !cell.letter.empty(); }));
}

float BoardGrid::FilledShare() const {
    const int filled = CountFilled(), open = CountOpen();
    return open == 0 ? 1 : float(filled) / float(filled + open);
}

void BoardGrid::Fill(Cell cell) {
    if (auto* found = At(cell)) found->isFilled = true;
}

} // namespace game
