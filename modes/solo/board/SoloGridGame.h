#pragma once

#include "modes/solo/board/SoloCursor.h"
#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class SoloGridGameCell;

/// The board: shows its cells, handles letters and taps, and reports the results.
class SoloGridGame : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct Callbacks {
        /// Called when a clue is chosen, also when the cursor only moved within it.
        std::function<void(const game::QuibbletHint& hint)> onClueSelected;
        /// Called when a letter was entered or deleted.
        std::function<void()> onEdited;
        /// Called as soon as the board is solved; its last letters may still be animated.
        std::function<void()> onSolved;
        std::function<void()> onGameOver;
    };
    /// Shows the board, without a selection yet.
    void Init(game::SoloBoardId board, Callbacks callbacks);
    void SelectInitialClue();

    /// Returns the current board, even if a journey has just removed it. Do not keep the reference across a `co_await`.
    const game::SoloBoard& Board() const;
    game::SoloBoardId BoardId() const { return board; }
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

    // --- Effects of power-ups, once the board has changed
    void RenderAll();
    /// Reports the solved board, before anything is animated.
    void ReportSolved() {
        if (callbacks.onSolved) callbacks.onSolved();
    }
    /// Moves letters from these nodes into their cells. Returns when the last has landed.
    platform::Task<void> FlyLetters(std::vector<int> cells, std::vector<platform::Ref<platform::Node>> from,
                                    std::chrono::milliseconds firstDelay);
    /// Shows revealed letters in place.
    platform::Task<void> ShowRevealedLetters(std::vector<int> cells);
    /// Highlights words that were just solved.
    void CelebrateWords(const google::protobuf::RepeatedField<int>& hints);

private:
    void OnFrame() override;
    void MakeCells();
    void FitBoard();
    /// Moves the cursor, and updates the selection and the clue.
    void MoveCursor(const std::function<void(SoloCursor&, const game::SoloBoard&)>& move);
    void ShowSelection(bool on);
    void OnCellTapped(int index);
    platform::Task<void> ProcessInput(std::string input, int cell);
    platform::Task<void> FlyLetter(int cell, platform::Ref<platform::Node> from, std::chrono::milliseconds delay);
    /// Returns the widget of a letter or clue cell of the current board.
    SoloGridGameCell* CellWidget(int index) const;

    platform::Ref<platform::Node> GridParent, CellAnimationParent;
    std::vector<platform::Ref<SoloGridGameCell>> gridCells; // by cell index; surplus ones are kept for larger boards
    platform::Vec2 availableSize;
    float step = 0;

    game::SoloBoardId board;
    Callbacks callbacks;
    SoloCursor cursor;
    bool hasSelection = false;
};

} // namespace client
