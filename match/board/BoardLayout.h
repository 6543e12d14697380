#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"

namespace client {

class QuibbletsGameTile;
struct LocalTurnState;

/// Creates and arranges the cells of the board from the state of the match.
class BoardLayout : public BoardPart {
public:
    void LayoutGame(const game::QuibbletGameState& state);
    /// Rebuilds the cells if the words or clues have changed, since the service may send a different board.
    void UpdateLayout(const game::QuibbletGameState& state);
    /// Shows the letters of solved cells. Leaves out those of `unseenTurn`, a turn that has not been shown yet.
    void ShowSolved(const game::QuibbletGameState& state, const game::QuibbletTurn* unseenTurn = nullptr);

    /// Returns all cells row by row, including clue cells.
    const std::vector<QuibbletsGameTile*>& Tiles() const { return tiles; }
    /// Returns a cell of the board; null if the position is outside the board.
    QuibbletsGameTile* TileAt(game::Cell cell) const;
    QuibbletsGameTile* TileAt(const game::QuibbletPlacedLetter& letter) const {
        return TileAt({letter.tile_row(), letter.tile_col()});
    }
    /// Returns the cells of a word, first letter first.
    std::vector<QuibbletsGameTile*> TilesOf(const game::QuibbletHint& word) const;

    /// Returns the cell that holds the word's clue.
    QuibbletsGameTile* ClueTileOf(const game::QuibbletHint& word) const;

    /// Shows which cells power-ups have revealed in this turn, and which letters were placed wrongly. HideTurnLetters
    /// hides both when the turn ends.
    void RevealTurnLetters(const LocalTurnState& turn);
    void HideTurnLetters(const LocalTurnState& turn);
    /// Scales and places the cells to fill the available space.
    void FitToAvailableSpace();

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void MakeTiles(int rows, int cols);
    /// Shows all answers while the developers' cheat is on. Also shows them in developers' matches, except against
    /// people.
    void UpdateCheat();
    void SetClues(const game::QuibbletGameState& state);
    void SetLetters(const game::QuibbletGameState& state);
    void SetTileThemes(const game::QuibbletGameState& state);

    platform::Ref<platform::Node> GameboardInner; // the space that the board may fill
    platform::Ref<platform::Node> GameboardCard;  // the panel that contains the tiles
    platform::Ref<platform::Node> GameboardCover;
    platform::Ref<platform::Node> HighStakesFrame;   // around the board of a match for gems
    platform::Ref<platform::Image> ThemedBackground; // behind the board
    platform::Vec2 availableSize;                    // space for which the tiles are laid out
    int cols = 0;
    std::string shownWordsKey;
    bool isCheating = false;
    std::vector<QuibbletsGameTile*> tiles; // owned by the node tree; only this class adds and removes them
};

} // namespace client
