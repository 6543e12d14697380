#pragma once

#include "match/presentation/TurnScoreAnimation.h"
#include "match/rules/TurnScoring.h"

namespace client {

class TurnLetters;

/// The player's letters when the turn ends: as data for the rules, and as components on the board.
struct SubmittedLetters {
    explicit SubmittedLetters(const TurnLetters& letters);

    std::vector<platform::Ref<QuibbletsPlaceableLetter>> views; // components of the letters on the board
    std::vector<game::Placement> placements;                    // in the order of `views`
    game::TrayAfterTurn tray;

    /// Adds the wrong letters to `tray.returned`. `wrongIndices` are indices into `placements`.
    void AddReturned(const std::vector<int>& wrongIndices);
    std::vector<platform::Ref<QuibbletsPlaceableLetter>> Views(const std::vector<int>& indices) const;
    /// Returns the wrong letters that go back to the tray, each with its slot. Leaves out letters with slot -1, which
    /// go into the bag.
    std::vector<TurnScoreAnimation::ReturnedLetter> ViewsWithSlots(const std::vector<int>& wrongIndices,
                                                                   const std::vector<int>& traySlots) const;
};

} // namespace client
