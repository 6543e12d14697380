#include "match/board/TileGuide.h"

#include "app/util/Culture.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void TileGuide::Describe(Description& d) {
    d.Bind<&TileGuide::ShowTileFirstTurnTileContainer, &TileGuide::ShowTileFirstTurnLabel>();
}

std::vector<TileGuide::Spot> TileGuide::FindSpots() const {
    std::vector<Spot> spots;
    for (const auto& letter : Part<TurnLetters>().On(LetterPlace::Tray))
        for (const auto* tile : Part<BoardLayout>().Tiles())
            if (tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                tile->IsAnswer(letter->Letter())) {
                spots.push_back({letter->place, tile->Cell(), letter->Letter()});
                break;
            }
    std::ranges::sort(spots, {}, [](const Spot& spot) { return spot.slot.slot; });
    return spots;
}

void TileGuide::ShowTrayTilePlacements() {
    for (const auto& spot : FindSpots()) Part<BoardLayout>().TileAt(spot.cell)->SetAsHighlighted(spot.letter);
}

bool TileGuide::HighlightTileCorrectSpot() {
    auto& letters = Part<TurnLetters>();
    letters.ClearLockedDropTargets();
    const auto spots = FindSpots();
    ShowTilesFirstTurn = !spots.empty();
    ShowTileFirstTurnTileContainer->SetActive(ShowTilesFirstTurn);
    if (!ShowTilesFirstTurn) {
        Part<MatchTimer>().SetPaused(false);
        return false;
    }
    const Spot& spot = spots.front();
    ShowTileFirstTurnLabel->SetText(
        Loc::alize(game::General, "show_tile_first_turn", {{"letter", ToUpper(spot.letter)}}));
    letters.SetLockedDropTargets({spot.cell});
    return true;
}

void TileGuide::OnLetterDragEnd() {
    if (ShowTilesFirstTurn) HighlightTileCorrectSpot();
}

} // namespace client
