#pragma once

#include "levels/BoardGrid.h"

namespace game {

class QuibbletTurn;

/// Something that a turn has brought points for; or none, for letters that were wrong.
struct TurnReason {
    enum Kind { Letters, Word, Words, Multiplier, Bonus, Perfect, Wheel, Wrong };
    Kind kind;
    int points = 0;
    std::string word;         // of a word
    std::vector<int> factors; // of a multiplier, or of those that are told together; each adds to the plain score
    Cell cell = {};           // that it stands on, or where the word begins
    bool isThemed = false;    // a word that counts twice, as it belongs to the board's theme
    bool operator==(const TurnReason&) const = default;
};

/// Why a turn has brought its points, in the order in which they count. The points add up to its score.
std::vector<TurnReason> ReasonsOf(const QuibbletTurn& turn);
/// Where there is room for a few: those of a kind share one, such as all words. Returns where it is now.
size_t TellTogether(std::vector<TurnReason>& told, const TurnReason& reason);

} // namespace game
