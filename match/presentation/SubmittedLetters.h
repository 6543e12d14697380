#pragma once

#include "match/presentation/TurnShow.h"
#include "match/rules/TurnScoring.h"

namespace client {

class TurnLetters;

/// The player's letters at the end of a turn, as the rules see them and as they lie on the board.
struct SubmittedLetters {
    explicit SubmittedLetters(const TurnLetters& letters);

    std::vector<platform::Ref<QuibbletsPlaceableLetter>> views; // the letters on the board
    std::vector<game::Placement> placements;                    // in the same order
    game::TrayAfterTurn tray;

    /// Adds letters to those that return to the tray. `wrong` are indices into `placements`.
    void AddReturned(const std::vector<int>& wrong);
    std::vector<platform::Ref<QuibbletsPlaceableLetter>> Views(const std::vector<int>& placements) const;
    std::vector<TurnShow::ReturnedLetter> ViewsWithSlots(const std::vector<int>& wrong,
                                                         const std::vector<int>& slots) const;
};

} // namespace client
