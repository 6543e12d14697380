#pragma once

#include "modes/solo/board/SoloCursor.h"
#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class SoloGridGameCell;

/// The board: shows its cells, takes letters and taps, and tells what came of them.
class SoloGridGame : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct Calls {
        /// Called when a clue is chosen, also when the cursor only moved within it.
        std::function<void(const game::QuibbletHint& hint)> onClueSelected;
        /// A letter was entered or taken back.
        std::function<void()> onEdited;
        /// The board is solved, while its last letters may still be on their way.
        std::function<void()> onSolved;
        std::function<void()> onGameOver;
    };
    /// Shows the board, without a selection yet.
    void Init(game::SoloBoardId board, Calls calls);
    void SelectInitialClue();

    /// The board as it is now; the finished one where a journey has taken it back. Never kept over a wait.
    const game::SoloBoard& Board() const;
    game::SoloBoardId BoardId() const { return board; }
    int SelectedHint() const { return cursor.Hint(); }
    /// The cell where the player writes; null until something is selected.
    const platform::Node* CursorNode() const;

    // --- What the player does
    void OnLetterPressed(const std::string& letter);
    void OnDeletePressed();
    void OnClueLeft() {
        MoveTo([](auto& c, auto& b) { c.SelectNextClue(b, -1); });
    }
    void OnClueRight() {
        MoveTo([](auto& c, auto& b) { c.SelectNextClue(b, 1); });
    }
    void OnClueTapped() {
        MoveTo([](auto& c, auto& b) { c.TurnDirection(b); });
    }

    // --- What help has brought, when the board has it already
    void RenderAll();
    /// What the last letter brings, before anything is shown of it.
    void NoteSolved() {
        if (calls.onSolved) calls.onSolved();
    }
    /// Letters fly from there into their cells; nothing when the last has landed.
    platform::Task<void> FlyLetters(std::vector<int> cells, std::vector<platform::Ref<platform::Node>> from,
                                    std::chrono::milliseconds firstDelay);
    /// Letters appear in their places.
    platform::Task<void> ShowRevealed(std::vector<int> cells);
    /// Words that were just solved light up.
    void Celebrate(const google::protobuf::RepeatedField<int>& hints);

private:
    void OnFrame() override;
    void MakeCells();
    void FitIntoRoom();
    /// Turns the whole look to where the cursor goes.
    void MoveTo(const std::function<void(SoloCursor&, const game::SoloBoard&)>& move);
    void ShowSelection(bool on);
    void OnCellTapped(int index);
    platform::Task<void> ProcessInput(std::string input, int cell);
    platform::Task<void> FlyLetter(int cell, platform::Ref<platform::Node> from, std::chrono::milliseconds delay);
    /// Only letter cells and clue cells of the present board.
    SoloGridGameCell* CellWidget(int index) const;

    platform::Ref<platform::Node> GridParent, CellAnimationParent;
    std::vector<platform::Ref<SoloGridGameCell>>
        gridCells; // by cell index; those beyond the board wait for a larger one
    platform::Vec2 room;
    float step = 0;

    game::SoloBoardId board;
    Calls calls;
    SoloCursor cursor;
    bool hasSelection = false;
};

} // namespace client
