#pragma once

namespace game {

class QuibbletTurn;

/// Something that a turn has brought points for.
struct TurnReason {
    enum Kind { Letters, Word, Words, Multiplier, Bonus, Perfect };
    Kind kind;
    int points = 0;
    std::string word; // of a word
    int factor = 0;   // of a multiplier
    bool operator==(const TurnReason&) const = default;
};

/// Why a turn has brought its points, in the order in which they count. The points add up to its score. When there are
/// more than `most`, its words are told together.
std::vector<TurnReason> ReasonsOf(const QuibbletTurn& turn, int most = 5);

} // namespace game
