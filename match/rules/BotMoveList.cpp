#include "match/rules/BotMoveList.h"

#include "levels/LetterBag.h"
#include "match/rules/TurnScoring.h"

namespace game {

namespace {

/// Finds moves by backtracking over the tray's letters. The score is updated whenever a letter is placed or removed,
/// and not computed anew for each move.
class MoveSearch {
public:
    MoveSearch(const BotBoard& board, std::span<const std::string> tray)
        : board(board), tray(tray.first(std::min<size_t>(tray.size(), TraySize))), isCellTaken(board.cells.size()) {
        for (const auto& word : board.words) openCellsLeft.push_back(int(word.openCells.size()));
        for (const auto& letter : this->tray) {
            auto& matchingCells = cellsOfTray.emplace_back();
            for (int i = 0; i < int(board.cells.size()); ++i)
                if (IsSameLetter(board.cells[i].letter, letter)) matchingCells.push_back(i);
        }
    }

    std::vector<PossibleMove> Run() {
        size_t maxMoves = 1; // upper bound of the number of moves, to avoid reallocation
        for (const auto& matchingCells : cellsOfTray) maxMoves *= matchingCells.size() + 1;
        moves.reserve(std::min<size_t>(maxMoves, 1'000'000));
        TryLettersFrom(0);
        return std::move(moves);
    }

private:
    void TryLettersFrom(size_t trayIndex) {
        if (trayIndex == tray.size()) return;
        TryLettersFrom(trayIndex + 1); // this letter stays in the tray
        const bool repeatsPreviousLetter = trayIndex > 0 && tray[trayIndex] == tray[trayIndex - 1];
        for (const int cell : cellsOfTray[trayIndex]) {
            if (isCellTaken[cell]) continue;
            const PossibleMove moveBefore = move;
            const int baseBefore = basePoints, factorsBefore = extraFactors, bonusBefore = bonusPoints;
            PlaceLetter(cell);
            if (move.size > 1 || !repeatsPreviousLetter) moves.push_back(move);
            TryLettersFrom(trayIndex + 1);
            RemoveLetter(cell);
            move = moveBefore;
            basePoints = baseBefore, extraFactors = factorsBefore, bonusPoints = bonusBefore;
        }
    }

    void PlaceLetter(int index) {
        const auto& cell = board.cells[index];
        isCellTaken[index] = true;
        move.cells[move.size++] = std::int16_t(index);
        if (!board.onlyWords) ++basePoints;
        if (cell.multiplier != 0) {
            ++move.multipliers;
            extraFactors += cell.multiplier - 1;
        } else if (cell.bonus != 0) {
            ++move.bonuses;
            bonusPoints += cell.bonus;
        }
        for (const int word : cell.words) {
            if (--openCellsLeft[word] != 0) continue;
            move.solvesWord = true;
            basePoints += board.words[word].length;
        }
        const bool isPerfect = move.size >= TraySize && !board.onlyWords;
        move.points = basePoints + basePoints * extraFactors + bonusPoints + (isPerfect ? TrayClearBonus : 0);
    }

    void RemoveLetter(int index) {
        isCellTaken[index] = false;
        for (const int word : board.cells[index].words) ++openCellsLeft[word];
    }

    const BotBoard& board;
    std::span<const std::string> tray;
    std::vector<std::vector<int>> cellsOfTray; // for each letter of the tray, its matching cells
    std::vector<bool> isCellTaken;
    std::vector<int> openCellsLeft; // open cells left in each word
    PossibleMove move;
    int basePoints = 0;
    int extraFactors = 0;
    int bonusPoints = 0;
    std::vector<PossibleMove> moves;
};

} // namespace

BotBoard::BotBoard(const QuibbletGameState& state, bool onlyWords) : words(state.hints_size()), onlyWords(onlyWords) {
    const BoardGrid grid(state);
    filledShare = grid.FilledShare();
    for (int i = 0; i < state.hints_size(); ++i) words[i].length = int(grid.CellsOf(i).size());
    for (const Cell openCell : grid.OpenCells()) {
        const auto& cell = *grid.Find(openCell);
        for (const int word : cell.words) words[word].openCells.push_back(int(cells.size()));
        cells.push_back({openCell, cell.letter, cell.multiplier, cell.bonus, cell.words});
    }
}

std::vector<PossibleMove> ListMoves(const BotBoard& board, std::span<const std::string> tray) {
    return MoveSearch(board, tray).Run();
}

} // namespace game
