#pragma once

#include "app/util/Holds.h"
#include "match/board/DropChoice.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// Shows newcomers where the letters of their tray belong.
class TileGuide : public BoardPart {
public:
    /// All of them at once, as pale letters on the board.
    void ShowTrayTilePlacements();
    /// One after the other: the letter is lit, and only its cell takes it. False when none fits any more; then the
    /// guide is over and the time runs on.
    bool HighlightTileCorrectSpot();
    bool ShowTilesFirstTurn = false;
    /// An experiment: whoever is about to end his very first turn with letters left is shown where they belong instead.
    bool HelpsWithFirstTurn();
    /// Another turn begins.
    void Reset();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// The player has moved a letter: on to the next, while the guide is on.
    void OnLetterDragEnd();
    struct Spot {
        LetterPlace slot;
        game::Cell cell;
        std::string letter;
    };
    /// Why he plays on after all.
    platform::Task<void> TellOfSpot();
    platform::Task<void> TellOfPlacements();
    /// For each letter of the tray the first free cell that waits for it.
    std::vector<Spot> FindSpots() const;

    Holds::Hold timeHold; // the lesson takes its time
    platform::Ref<platform::Node> ShowTileFirstTurnTileContainer;
    platform::Ref<platform::Text> ShowTileFirstTurnLabel;
};

} // namespace client
