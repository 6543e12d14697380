#pragma once

#include "modes/solo/board/SoloCursor.h"
#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class SoloGridGameCell;

/// Displays a solo board and handles its input: letters, the delete key and taps.
class SoloGridGame : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct Callbacks {
        /// Called when a clue is selected, and also when the cursor moves within the same answer.
        std::function<void(const game::QuibbletHint& hint)> onClueSelected;
        /// Called when a letter was entered or deleted.
        std::function<void()> onEdited;
        /// Called as soon as the board is solved, before the final animations end.
        std::function<void()> onSolved;
        std::function<void()> onGameOver;
    };
    /// Shows the board. No clue is selected until SelectInitialClue() is called.
    void Init(game::SoloBoardId boardId, Callbacks callbacks);
    void SelectInitialClue();

    /// Returns the board that is shown, which may just have been completed and removed from the player's record. Do not
    /// keep the reference across a `co_await`, since the record may change meanwhile.
    const game::SoloBoard& Board() const;
    game::SoloBoardId BoardId() const { return boardId; }
    int SelectedHint() const { return cursor.Hint(); }
    /// Returns the cell under the cursor; null until a clue is selected.
    const platform::Node* CursorNode() const;

    // --- Input
    void OnLetterPressed(const std::string& letter);
    void OnDeletePressed();
    void OnClueLeft() {
        MoveCursor([](auto& c, auto& b) { c.SelectNextClue(b, -1); });
    }
    void OnClueRight() {
        MoveCursor([](auto& c, auto& b) { c.SelectNextClue(b, 1); });
    }
    void OnClueTapped() {
        MoveCursor([](auto& c, auto& b) { c.SwitchDirection(b); });
    }

    // --- Display of power-ups. Call these after the board has changed.
    void RenderAll();
    /// Calls `onSolved`. Call this before the final animations, so that the result counts even if the player closes the
    /// game.
    void ReportSolved() {
        if (callbacks.onSolved) callbacks.onSolved();
    }
    /// Animates letters from the nodes `from` to their cells. Returns when the last letter has arrived.
    platform::Task<void> FlyLetters(std::vector<int> cells, std::vector<platform::Ref<platform::Node>> from,
                                    std::chrono::milliseconds firstDelay);
    /// Shows revealed letters in their cells, without a flight.
    platform::Task<void> ShowRevealedLetters(std::vector<int> cells);
    /// Highlights words that were just solved. `hints` are the indices of these words on the board.
    void CelebrateWords(const google::protobuf::RepeatedField<int>& hints);

private:
    void OnFrame() override;
    void MakeCells();
    void FitBoard();
    void MoveCursor(const std::function<void(SoloCursor&, const game::SoloBoard&)>& move);
    void ShowSelection(bool on);
    void OnCellTapped(int index);
    platform::Task<void> ProcessInput(std::string input, int cell);
    platform::Task<void> FlyLetter(int cell, platform::Ref<platform::Node> from, std::chrono::milliseconds delay);
    /// Returns the widget at `index` in `gridCells`; null if the index is out of range.
    SoloGridGameCell* CellWidget(int index) const;

    platform::Ref<platform::Node> GridParent, CellAnimationParent;
    /// The widgets by cell index. The list never shrinks, so that larger boards can reuse them.
    std::vector<platform::Ref<SoloGridGameCell>> gridCells;
    platform::Vec2 availableSize;
    float cellSpacing = 0;

    game::SoloBoardId boardId;
    Callbacks callbacks;
    SoloCursor cursor;
    bool hasSelection = false;
};

} // namespace client
