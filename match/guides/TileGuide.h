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
    /// Highlights the next letter of the tray and the cell where it belongs. If no letter fits any more, ends the guide
    /// and returns false.
    bool HighlightTileCorrectSpot();
    bool ShowTilesFirstTurn = false; // whether the guide is running
    /// Offers help if the player ends the very first turn with only a few letters on the board. Only players in an
    /// experiment get this help. Returns whether it was offered; the turn then continues.
    bool StartFirstTurnHelp();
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
    platform::Task<void> ExplainSpot();
    platform::Task<void> ExplainPlacements();
    /// Returns the letters of the tray that fit on the board, each with the first free cell where it is correct.
    std::vector<Spot> FindSpots() const;

    Holds::Hold clockPause; // pauses the clock during the guide
    platform::Ref<platform::Node> ShowTileFirstTurnTileContainer;
    platform::Ref<platform::Text> ShowTileFirstTurnLabel;
};

} // namespace client
