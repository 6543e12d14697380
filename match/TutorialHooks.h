#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

/// What a lesson may do with the board. Cells, clues and slots that it points out are lifted above the dimmed screen,
/// and stay in use there.
class TutorialHooks : public BoardPart {
public:
    void FTUEHighlightLetter(game::Cell cell);
    void FTUEClearLetterHighlights();
    /// One half of a cell with two clues.
    void FTUEHighlightTopHint(game::Cell cell, bool on);
    void FTUEHighlightBottomHint(game::Cell cell, bool on);
    /// Dragged letters are seen above the dimmed screen, too.
    void PushDraggableSurfaceUp(bool pushUp);
    /// Letters go back to such slots alone, and only theirs can be moved.
    void FTUEHighlightTraySlot(int index);
    /// Afterwards the tray's letters stay where they are; after Reset they can be moved.
    void FTUEClearTrayHighlights();
    void FTUEResetTrayHighlights();

    /// Ends when they lie there. Nothing happens when they do already.
    platform::Task<void> FTUEFillTray(std::vector<std::string> trayContents);
    void FTUEEnableTurnSubmission(bool on);
    void FTUEToggleBackButton(bool on);
    /// The computer puts letters on these cells, whatever it holds.
    void FTUETakeBotTurn(std::vector<game::Cell> letters);
    /// Shows the opponent's last turn once more.
    platform::Task<void> FTUETriggerOpponentSequence();
    /// A new match takes the place of this one, on that level; it may have other clues for some answers. Ends when it
    /// lies open, and fails when there is no such level.
    platform::Task<void> BeginFTUERematch(std::string levelId, std::map<std::string, std::string> overrides);

    void TogglePowerUpBarGlow(bool on);
    /// All of them without a name such as "hint".
    void PulsePowerups(std::string powerUp);

    /// The player knows the game; asks him first.
    void SkipTutorial();

    static void Describe(platform::Description&) {}

private:
    struct Lifted {
        platform::Ref<platform::Node> node, parent;
        int index;
        platform::Vec2 position, size; // there
        platform::Vec3 scale;
    };
    void OnLateFrame() override;
    /// What is lifted stands where the board has it now.
    void FollowBoard();
    static void Lift(std::vector<Lifted>& lifted, platform::Node& node);
    static void PutBack(std::vector<Lifted>& lifted);
    platform::Task<void> TakeBotTurn(std::vector<game::Cell> letters);
    void HighlightHalf(platform::Node& half, bool on);

    std::vector<Lifted> cells, slots, dragSurface;
    std::map<platform::Node*, std::vector<Lifted>> halves;
    platform::Vec2 screen;
    int framesToFollow = 0;
};

} // namespace client
