#include "tools/boardmaker/Pattern.h"

namespace boardmaker {

namespace {

constexpr int minWordLength = 3;
constexpr int maxWordLength = 8;
/// Ideal share of cells with clues. With fewer clues, words are longer and cross more often, which makes boards hard to
/// fill and to solve.
constexpr double idealShareOfClues = 0.2;

/// Computes the cost of a pattern. A lower cost means a better pattern.
class PatternCost {
public:
    /// `cellPreferences` contains a random number for each cell. The higher the number, the lower the cost of a clue in
    /// that cell. Without these numbers, boards would look too similar.
    PatternCost(const Pattern& pattern, const std::vector<double>& cellPreferences)
        : pattern(pattern), cellPreferences(cellPreferences), wordCounts(pattern.clues.size()),
          startCounts(wordCounts) {}

    /// Returns the cost of the current pattern.
    double Compute() {
        violations = 0;
        penalty = 0;
        std::ranges::fill(wordCounts, 0);
        std::ranges::fill(startCounts, 0);
        for (int row = 0; row < pattern.rows; ++row) ScanLine(row, 0, 0, 1);
        for (int col = 0; col < pattern.cols; ++col) ScanLine(0, col, 1, 0);
        for (int row = 0; row < pattern.rows; ++row)
            for (int col = 0; col < pattern.cols; ++col) CountCell(row, col);
        const auto clueCells = std::ranges::count(pattern.clues, 1);
        penalty += 0.8 * std::abs(double(clueCells) - idealShareOfClues * double(pattern.clues.size()));
        for (size_t i = 0; i < cellPreferences.size(); ++i)
            if (pattern.clues[i]) penalty -= cellPreferences[i];
        return 4 * violations + penalty;
    }

    bool HasViolations() const { return violations > 0; }

private:
    void ScanLine(int row, int col, int rowStep, int colStep) {
        while (row < pattern.rows && col < pattern.cols) {
            int length = 0;
            while (pattern.IsLetter(row + length * rowStep, col + length * colStep)) ++length;
            if (length >= minWordLength) {
                for (int i = 0; i < length; ++i) ++wordCounts[(row + i * rowStep) * pattern.cols + col + i * colStep];
                if (row - rowStep >= 0 && col - colStep >= 0)
                    ++startCounts[(row - rowStep) * pattern.cols + col - colStep];
                if (length == minWordLength) penalty += 0.6; // boards with many three-letter words look too similar
                if (length > 6) penalty += 0.4 * (length - 6);
                if (length > maxWordLength) violations += length - maxWordLength;
            } else if (length == 2) {
                ++violations;
            }
            row += (length + 1) * rowStep;
            col += (length + 1) * colStep;
        }
    }

    void CountCell(int row, int col) {
        const int cell = row * pattern.cols + col;
        if (!pattern.IsClue(row, col)) {
            if (wordCounts[cell] == 0) ++violations;
            if (wordCounts[cell] == 1) penalty += 0.15;
            return;
        }
        if (startCounts[cell] == 0) ++violations;
        if (startCounts[cell] == 2) penalty += 0.8; // the clues of two words have to share this cell
        if (row > 0 && pattern.IsClue(row - 1, col)) penalty += 1.5;
        if (col > 0 && pattern.IsClue(row, col - 1)) penalty += 1.5;
    }

    const Pattern& pattern;
    const std::vector<double>& cellPreferences;
    std::vector<int> wordCounts;
    std::vector<int> startCounts;
    int violations = 0;
    double penalty = 0;
};

/// Whether all cells with letters are connected. Otherwise the board would consist of separate puzzles.
bool IsConnected(const Pattern& pattern) {
    auto visited = pattern.clues;
    std::vector<Cell> pending;
    const auto first = std::ranges::find(visited, 0) - visited.begin();
    pending.emplace_back(first / pattern.cols, first % pattern.cols);
    visited[first] = true;
    while (!pending.empty()) {
        const auto [row, col] = pending.back();
        pending.pop_back();
        for (const auto [r, c] : {Cell{row - 1, col}, {row + 1, col}, {row, col - 1}, {row, col + 1}})
            if (pattern.IsLetter(r, c) && !visited[r * pattern.cols + c]) {
                visited[r * pattern.cols + c] = true;
                pending.emplace_back(r, c);
            }
    }
    return std::ranges::find(visited, 0) == visited.end();
}

} // namespace

std::vector<Slot> Pattern::Slots() const {
    std::vector<Slot> slots;
    for (const bool isVertical : {false, true})
        for (int row = 0; row < rows; ++row)
            for (int col = 0; col < cols; ++col) {
                if (!IsLetter(row, col) || IsLetter(row - isVertical, col - !isVertical)) continue;
                Slot slot{row, col, isVertical};
                while (IsLetter(slot.At(slot.length).first, slot.At(slot.length).second)) ++slot.length;
                if (slot.length >= minWordLength) slots.push_back(slot);
            }
    return slots;
}

std::optional<Pattern> MakePattern(int rows, int cols, Random& random) {
    const int cells = rows * cols;
    Pattern pattern{rows, cols, std::vector<std::uint8_t>(cells)};
    std::vector<double> cellPreferences(cells);
    const auto chance = [&] { return double(random() >> 11) * 0x1p-53; };
    for (int i = 0; i < cells; ++i) {
        pattern.clues[i] = chance() < idealShareOfClues;
        cellPreferences[i] = 1.6 * (chance() - 0.5);
    }

    std::uniform_int_distribution<int> anyCell(0, cells - 1);
    PatternCost patternCost(pattern, cellPreferences);
    double cost = patternCost.Compute();
    constexpr int steps = 30'000;
    for (int step = 0; step < steps; ++step) {
        const double temperature = 2.5 * std::pow(0.02, double(step) / steps);
        const int a = anyCell(random), b = anyCell(random);
        const bool isSwap = pattern.clues[a] != pattern.clues[b] && chance() < 0.6;
        const auto toggleCells = [&] {
            pattern.clues[a] = !pattern.clues[a];
            if (isSwap) pattern.clues[b] = !pattern.clues[b];
        };
        toggleCells();
        const double newCost = patternCost.Compute();
        if (newCost <= cost || chance() < std::exp((cost - newCost) / temperature))
            cost = newCost;
        else
            toggleCells();
    }
    patternCost.Compute();
    if (patternCost.HasViolations() || !IsConnected(pattern)) return std::nullopt;
    return pattern;
}

} // namespace boardmaker
