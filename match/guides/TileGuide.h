#pragma once

#include "app/util/Holds.h"
#include "match/board/DropChoice.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// Shows newcomers where the letters of their tray belong.
class TileGuide : public BoardPart {
public:
    /// Shows where the letters of the tray belong, as pale letters on the board.
    void ShowTrayTilePlacements();
    /// Highlights the next letter of the tray, and lets the player put it only on its correct cell. Returns false if no
    /// letter fits any more. The guide then ends, and the clock continues.
    bool HighlightTileCorrectSpot();
    bool ShowTilesFirstTurn = false; // whether the guide is running
    /// Only in an experiment. If the player ends the very first turn with fewer than four letters on the board, shows
    /// where the letters of the tray belong, and returns true. The turn then goes on.
    bool OfferFirstTurnHelp();
    /// Ends the guide.
    void Reset();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// Called when the player has put down a letter. If the guide is running, highlights the next letter.
    void OnLetterDragEnd();
    struct Spot {
        LetterPlace slot;
        game::Cell cell;
        std::string letter;
    };
    /// OfferFirstTurnHelp calls one of these functions when the player ends the first turn with too few letters. Both
    /// announce the help in a dialog. ExplainPlacements then also shows where the letters belong.
    platform::Task<void> ExplainSpot();
    platform::Task<void> ExplainPlacements();
    /// Finds for each letter of the tray the first free cell where it is right.
    std::vector<Spot> FindSpots() const;

    Holds::Hold clockPause; // pauses the clock during the guide
    platform::Ref<platform::Node> ShowTileFirstTurnTileContainer;
    platform::Ref<platform::Text> ShowTileFirstTurnLabel;
};

} // namespace client
