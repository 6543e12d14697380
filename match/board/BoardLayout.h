#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"

namespace client {

class QuibbletsGameTile;
struct LocalTurnState;

/// The cells of the board: makes them from a match's state.
class BoardLayout : public BoardPart {
public:
    void LayoutGame(const game::QuibbletGameState& state);
    /// Does so where the cells are those of other words: an answer may bring another board.
    void Follow(const game::QuibbletGameState& state);
    /// Fills the cells that are solved, but for those of a turn that is still to be shown.
    void ShowSolved(const game::QuibbletGameState& state, const game::QuibbletTurn* unseen = nullptr);

    /// Row by row, clue cells included.
    const std::vector<QuibbletsGameTile*>& Tiles() const { return tiles; }
    /// Null outside the board.
    QuibbletsGameTile* TileAt(game::Cell cell) const;
    QuibbletsGameTile* TileAt(const game::QuibbletPlacedLetter& letter) const {
        return TileAt({letter.tile_row(), letter.tile_col()});
    }
    /// The cells of a word, first letter first.
    std::vector<QuibbletsGameTile*> TilesOf(const game::QuibbletHint& word) const;

    /// Where the word's clue stands.
    QuibbletsGameTile* ClueTileOf(const game::QuibbletHint& word) const;

    /// What power-ups have shown in a turn, and letters that were found to be wrong; hidden again when it ends.
    void RevealTurnLetters(const LocalTurnState& turn);
    void HideTurnLetters(const LocalTurnState& turn);
    /// All cells as large as there is room, in their places.
    void FitIntoRoom();

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void MakeTiles(int rows, int cols);
    /// Developers may see all letters.
    void FollowCheat();
    void SetClues(const game::QuibbletGameState& state);
    void SetLetters(const game::QuibbletGameState& state);
    void SetTileThemes(const game::QuibbletGameState& state);

    platform::Ref<platform::Node> GameboardInner, GameboardCard, GameboardCover;
    platform::Ref<platform::Node> HighStakesFrame;   // around the board of a match for gems
    platform::Ref<platform::Image> ThemedBackground; // behind it all
    platform::Vec2 room;                             // in which the tiles stand now
    int cols = 0;
    std::string shownWords;
    bool isCheating = false;
    std::vector<QuibbletsGameTile*> tiles; // owned by the tree, which this layout alone changes
};

} // namespace client
