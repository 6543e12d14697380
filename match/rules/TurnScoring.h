#pragma once

#include "levels/BoardGrid.h"

#include <span>

namespace game {

constexpr int TrayClearBonus = 5;

struct Placement {
    std::string letter;
    Cell cell;
    bool operator==(const Placement&) const = default;
};

struct ScoringRules {
    bool onlyWords = false; // letters earn no points, and no turn counts as perfect
    bool themedWordsCountTwice = true;
    bool wordsEarnPoints = true;
    bool isBotTurn = false;
};

struct ScoredTurn {
    QuibbletTurn turn;
    std::vector<int> correctIndices, wrongIndices; // indices into the `letters` that ScoreTurn gets
    std::vector<int> solvedHintIds;
    int letterPoints = 0;
    int basePoints = 0; // points of letters and words together; the multipliers on the board multiply this number
    int seasonalTiles = 0;
    bool isPerfect = false;
};

/// Checks the placed letters and computes the turn's points. The state does not change.
ScoredTurn ScoreTurn(const QuibbletGameState& state, std::int64_t player, std::span<const Placement> letters,
                     const ScoringRules& rules = {});

/// Where the letters go that do not stay on the board after a turn.
struct TrayAfterTurn {
    std::vector<QuibbletTraySlot> kept; // letters that stayed in their slots
    std::vector<std::string> returned;  // letters that go into the first free slots
    std::vector<std::string> trashed;   // letters that go back into the bag
};

/// Writes a turn into the state: history, letters, words, tray, bag and score. The turn must already have its times and
/// its description. Returns the slot for each returned letter, or -1 if the tray has no free slot and the letter goes
/// into the bag.
std::vector<int> ApplyTurn(QuibbletGameState& state, const ScoredTurn& scored, const TrayAfterTurn& tray);

} // namespace game
