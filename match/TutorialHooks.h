#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

/// The functions with which tutorials control the board.
class TutorialHooks : public BoardPart {
public:
    void FTUEHighlightLetter(game::Cell cell);
    void FTUEClearLetterHighlights();
    /// In a cell with two clues, FTUEHighlightTopHint highlights the upper one, and FTUEHighlightBottomHint the lower
    /// one.
    void FTUEHighlightTopHint(game::Cell cell, bool on);
    void FTUEHighlightBottomHint(game::Cell cell, bool on);
    /// Shows dragged letters above the dimmed part of the screen if `pushUp` is true, otherwise below it.
    void PushDraggableSurfaceUp(bool pushUp);
    /// Highlights one more slot of the tray. Only the letters in highlighted slots can be moved.
    void FTUEHighlightTraySlot(int index);
    /// Both functions remove the highlights from the tray's slots. FTUEClearTrayHighlights also locks the tray's
    /// letters, and FTUEResetTrayHighlights unlocks them.
    void FTUEClearTrayHighlights();
    void FTUEResetTrayHighlights();

    /// Deals these letters into the tray, unless they are there already. Completes when the animation has ended.
    platform::Task<void> FTUEFillTray(std::vector<std::string> trayContents);
    void FTUEEnableTurnSubmission(bool on);
    void FTUEToggleBackButton(bool on);
    /// Takes the bot's turn by filling these cells. If the match has a bot difficulty, the bot chooses its own move
    /// instead.
    void FTUETakeBotTurn(std::vector<game::Cell> cells);
    /// Shows the opponent's last turn once more.
    platform::Task<void> FTUETriggerOpponentSequence();
    /// Replaces this match with a new one on the given level. `overrides` maps answers to clues that replace the clues
    /// of the level. Completes when the new match is open. Throws if there is no such level.
    platform::Task<void> BeginFTUERematch(std::string levelId, std::map<std::string, std::string> overrides);

    void TogglePowerUpBarGlow(bool on);
    /// Pulses the power-up with this name, such as "hint". An empty name pulses all power-ups.
    void PulsePowerups(std::string powerUp);

    /// Skips the tutorial if the player confirms.
    void SkipTutorial();

    static void Describe(platform::Description&) {}

private:
    struct LiftedNode {
        platform::Ref<platform::Node> node, parent;
        int index;
        platform::Vec2 position, size; // position and size in the original parent
        platform::Vec3 scale;
    };
    void OnLateFrame() override;
    /// Aligns the highlighted nodes with the board again after its layout has changed, e.g. when the window was
    /// resized.
    void RealignWithBoard();
    static void Lift(std::vector<LiftedNode>& lifted, platform::Node& node);
    static void PutBack(std::vector<LiftedNode>& lifted);
    platform::Task<void> TakeBotTurn(std::vector<game::Cell> cells);
    void HighlightClue(platform::Node& clue, bool on);

    std::vector<LiftedNode> liftedCells, liftedSlots, liftedDragSurface;
    std::map<platform::Node*, std::vector<LiftedNode>> liftedClues;
    platform::Vec2 lastScreenSize;
    int realignFramesLeft = 0;
};

} // namespace client
