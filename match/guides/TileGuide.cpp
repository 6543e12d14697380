#include "match/guides/TileGuide.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/util/Culture.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/guides/TutorialDialogs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

static constexpr int minLetters = 4, minSeconds = 10;

void TileGuide::Describe(Description& d) {
    d.Bind<&TileGuide::ShowTileFirstTurnTileContainer, &TileGuide::ShowTileFirstTurnLabel>();
}

void TileGuide::OnCreated() { Part<TurnLetters>().letterPutDown.Add(*this, &TileGuide::OnLetterDragEnd); }

static bool IsFree(const QuibbletsGameTile& tile) {
    return tile.IsLetterCell() && !tile.IsSolved() && !tile.AttachedLetter();
}

std::vector<TileGuide::Spot> TileGuide::FindSpots() const {
    std::vector<Spot> spots;
    for (const auto& letter : Part<TurnLetters>().LettersIn(LetterPlace::Tray))
        for (const auto* tile : Part<BoardLayout>().Tiles())
            if (IsFree(*tile) && tile->IsAnswer(letter->Letter())) {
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
    if (spots.empty()) {
        Reset();
        return false;
    }
    ShowTilesFirstTurn = true;
    ShowTileFirstTurnTileContainer->SetActive(true);
    const Spot& spot = spots.front();
    Part<QuibbletLetterTray>().ShowHighlights({spot.slot.slot});
    ShowTileFirstTurnLabel->SetText(
        Loc::alize(game::General, "show_tile_first_turn", {{"letter", ToUpper(spot.letter)}}));
    letters.SetLockedDropTargets({spot.cell});
    return true;
}

bool TileGuide::StartFirstTurnHelp() {
    const int variant = game::GetExperimentVariant(ExperimentNames::ShowTilesFirstTurn);
    if (variant < 1 || variant > 2 || !GameState::Player || game::TotalTurnsAndFTUETurns(*GameState::Player) > 0 ||
        Part<TurnLetters>().LettersIn(LetterPlace::Tile).size() >= minLetters)
        return false;
    auto& timer = Part<MatchTimer>();
    if (variant == 1) {
        if (!HighlightTileCorrectSpot()) return false;
        clockPause = timer.PauseClock();
        WrapErrors(ExplainSpot());
        return true;
    }
    WrapErrors(ExplainPlacements());
    return true;
}

Task<void> TileGuide::ExplainSpot() {
    ShowTileFirstTurnTileContainer->SetActive(false);
    co_await ShowTilesFirstTurnDialog::Display();
    ShowTileFirstTurnTileContainer->SetActive(ShowTilesFirstTurn);
}

Task<void> TileGuide::ExplainPlacements() {
    auto& timer = Part<MatchTimer>();
    const auto hold = timer.PauseClock();
    co_await ShowTilesFirstTurnDialog::Display();
    ShowTrayTilePlacements();
    if (Model().Turn().TimeRemaining < minSeconds) timer.AddTime(minSeconds);
}

void TileGuide::Reset() {
    if (std::exchange(ShowTilesFirstTurn, false)) Part<QuibbletLetterTray>().ShowHighlights({});
    clockPause = nullptr;
    ShowTileFirstTurnTileContainer->SetActive(false);
}

void TileGuide::OnLetterDragEnd() {
    if (ShowTilesFirstTurn) HighlightTileCorrectSpot();
}

} // namespace client
