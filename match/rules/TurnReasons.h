#pragma once

#include "levels/BoardGrid.h"

namespace game {

class QuibbletTurn;

/// One entry of a turn's score. Wrong letters are an entry without points.
struct TurnReason {
    enum Kind { Letters, Word, Words, Multiplier, Bonus, Perfect, Wheel, Wrong };
    Kind kind;
    int points = 0;
    std::string word; // the word, if `kind` is Word
    /// If `kind` is Multiplier, the factors by which points were multiplied.
    std::vector<int> factors;
    Cell cell = {};        // position of the bonus cell, or of the word's first letter
    bool isThemed = false; // the word belongs to the board's theme and counts twice
    bool operator==(const TurnReason&) const = default;
};

/// Splits a turn's score into entries, in scoring order. Their points add up to the score.
std::vector<TurnReason> ReasonsOf(const QuibbletTurn& turn);
/// Merges an entry into the existing entry of the same kind, e.g. all words into one, or appends it. Returns the index
/// of the resulting entry.
size_t MergeReason(std::vector<TurnReason>& merged, const TurnReason& reason);

} // namespace game
