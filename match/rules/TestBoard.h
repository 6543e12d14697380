#pragma once

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "match/rules/TurnScoring.h"

/// Boards for the tests and benchmarks of the match rules.
namespace game::test {

constexpr std::int64_t me = 7, opponent = 9;

struct Word {
    std::string answer;
    Cell start;
    bool isDown = false;
    bool isThemed = false;
};

/// Returns a new match with all letters in the bag, in the order of their cells.
inline QuibbletGameState MakeBoard(int rows, int cols, const std::vector<Word>& words,
                                   std::int64_t otherPlayer = opponent) {
    QuibbletGameState state;
    state.set_rows(rows);
    state.set_cols(cols);
    for (const auto& word : words) {
        auto& hint = *state.add_hints();
        hint.set_answer(word.answer);
        hint.set_row(word.start.row);
        hint.set_col(word.start.col);
        hint.set_is_vertical(word.isDown);
        hint.set_is_themed(word.isThemed);
        hint.set_hint_id(state.hints_size());
    }
    const BoardGrid grid(state);
    for (const Cell cell : grid.OpenCells()) state.add_remaining_letters(grid.Find(cell)->letter);
    for (const auto player : {me, otherPlayer}) {
        state.add_players()->set_player_id(player);
        AddMissingSlots(*FindPlayer(state, player));
    }
    return state;
}

inline void Place(QuibbletGameState& state, Cell cell) {
    TakeLetter(state, BoardGrid(state).Find(cell)->letter);
    auto& letter = *state.add_placed_letters();
    letter.set_player_id(me);
    letter.set_tile_row(cell.row);
    letter.set_tile_col(cell.col);
}

/// Gives a player letters out of the bag.
inline void Deal(QuibbletGameState& state, std::int64_t player, std::string_view letters) {
    for (const char letter : letters) {
        TakeLetter(state, std::string_view(&letter, 1));
        AddLetter(*FindPlayer(state, player), std::string_view(&letter, 1));
    }
}

inline void AddMultiplier(QuibbletGameState& state, Cell cell, int amount) {
    auto& item = *state.add_multipliers();
    item.set_multiplier_amount(amount);
    item.set_tile_row(cell.row);
    item.set_tile_col(cell.col);
}

inline void AddBonus(QuibbletGameState& state, Cell cell, int amount) {
    auto& item = *state.add_bonuses();
    item.set_bonus_amount(amount);
    item.set_tile_row(cell.row);
    item.set_tile_col(cell.col);
}

/// Returns a board that is full of crossing words, which consist of random letters.
inline QuibbletGameState MakeRandomBoard(int rows, int cols, client::Random& random,
                                         std::int64_t otherPlayer = opponent) {
    // Letter frequencies of English answers.
    constexpr std::string_view letters = "eeeeeeeeeeeaaaaaaaarrrrrrriiiiiiioooooootttttttnnnnnnssssssllllllcccc"
                                         "uuuudddpppmmmhhhggbbffyywkvxzjq";
    std::vector<std::string> grid(rows, std::string(cols, ' '));
    for (auto& row : grid)
        for (char& cell : row)
            if (random.Next(6) != 0) cell = letters[random.Next(int(letters.size()))];

    std::vector<Word> words;
    const auto collectWords = [&](bool isDown) {
        for (int line = 0; line < (isDown ? cols : rows); ++line) {
            std::string answer;
            for (int i = 0; i <= (isDown ? rows : cols); ++i) {
                const char letter = i == (isDown ? rows : cols) ? ' ' : isDown ? grid[i][line] : grid[line][i];
                if (letter != ' ') {
                    answer += letter;
                    continue;
                }
                const int start = i - int(answer.size());
                if (answer.size() > 1)
                    words.push_back(
                        {answer, isDown ? Cell{start, line} : Cell{line, start}, isDown, random.Next(5) == 0});
                answer.clear();
            }
        }
    };
    collectWords(false);
    collectWords(true);

    auto state = MakeBoard(rows, cols, words, otherPlayer);
    auto cells = BoardGrid(state).OpenCells();
    client::Shuffle(cells, random);
    for (int i = 0; i < 5 && i < int(cells.size()); ++i)
        i < 3 ? AddMultiplier(state, cells[i], 2 + i % 2) : AddBonus(state, cells[i], 5);
    client::Shuffle(*state.mutable_remaining_letters(), random);
    return state;
}

} // namespace game::test
