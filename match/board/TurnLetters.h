#pragma once

#include "match/board/DropChoice.h"
#include "match/turn/BoardPart.h"
#include "match/turn/LocalTurnState.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// The letters that the player moves during a turn, and the place of each: in the tray, in the trash or on a cell.
class TurnLetters : public BoardPart {
public:
    platform::Signal<> letterPickedUp;
    platform::Signal<> letterPutDown;

    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    const Letters& AllLetters() const { return letters; }
    Letters LettersIn(LetterPlace::Kind kind) const;

    // --- The letters of a turn
    void Clear();
    void Restore(const std::vector<LocallyPlacedLetter>& saved);
    /// Adds letters in the first free slots of the tray. With `areTossed`, plays the animation of the power-up "instant
    /// swap".
    platform::Task<void> AnimateNewLetters(std::vector<std::string> newLetters, bool areTossed = false);
    void Remove(platform::Ref<QuibbletsPlaceableLetter> letter);
    std::vector<LocallyPlacedLetter> ToSavedLetters() const;
    /// Returns the first free slot of the tray, or its last slot if none is free.
    LetterPlace FirstFreeSlot() const;
    /// Saves the places of the letters, so that they survive quitting.
    void Save() { Model().SaveLetters(ToSavedLetters()); }

    // --- Moving letters. EnableLetterTray and DisableLetterTray also apply to the letters on the board.
    void EnableLetterTray() { SetDraggable(true); }
    void DisableLetterTray();
    /// Ends all drags, and moves the dragged letters to the tray.
    void ReturnDraggedLetters();
    /// Moves a letter to another place, with an animation. All moves go through this function.
    void MoveLetter(QuibbletsPlaceableLetter& letter, LetterPlace to);
    /// Flies a letter to a cell. The letter belongs to the cell from the start of the animation.
    platform::Task<void> AnimateAttach(QuibbletsPlaceableLetter& letter, game::Cell cell);
    /// Flies a wrong letter back into the tray.
    platform::Task<void> ReturnToTray(QuibbletsPlaceableLetter& letter, int slot, float speed);
    /// Sets whether letters that lie on the board can be moved.
    void SetActiveLettersDraggable(bool draggable);
    /// Sets whether letters in the tray can be moved.
    void SetTrayDraggable(bool draggable);

    // --- For tutorials
    /// Where letters are while they are dragged.
    platform::Node& DragLayer() const { return *DragSurface; }
    /// Allows letters only on these cells, which pulse. An empty list allows all free cells.
    void SetLockedDropTargets(std::vector<game::Cell> cells);
    void ClearLockedDropTargets() { SetLockedDropTargets({}); }
    const std::vector<game::Cell>& LockedDropTargets() const { return lockedDropTargets; }
    /// Highlights these slots of the tray. Until ClearSlotHighlights is called, the player cannot move the other
    /// letters of the tray.
    void HighlightSlots(std::set<int> slots);
    const std::set<int>& HighlightedSlots() const { return highlightedSlots; }
    void ClearSlotHighlights();

    // --- Callbacks for the letters
    /// Returns how far above the finger a dragged letter is drawn, so that the finger does not hide it. World units.
    float HeightAboveFinger(float fingerY) const;
    void OnLetterBeganDragging(QuibbletsPlaceableLetter& letter);
    void OnLetterDragged(QuibbletsPlaceableLetter& letter);
    void OnLetterDropped(QuibbletsPlaceableLetter& letter);
    /// Selects the letter, so that MoveSelectedLetter can move it. Deselects it if it was selected.
    void OnLetterTapped(QuibbletsPlaceableLetter& letter);
    /// Called by the board: moves the selected letter to the cell at a tapped point on the screen. Returns whether a
    /// letter was selected.
    bool MoveSelectedLetter(platform::Vec2 point);

    static void Describe(platform::Description& d);

private:
    /// Highlights the cell that would take the dragged letter, if any.
    void HighlightTarget(const QuibbletsPlaceableLetter& letter, QuibbletsGameTile* tile);
    void ClearTargetHighlight();
    void DropLetter(QuibbletsPlaceableLetter& letter, LetterPlace chosen);
    QuibbletsPlaceableLetter& Add(std::string letter, LetterPlace place);
    void SetDraggable(bool draggable);
    DropContext GetDropContext(const QuibbletsPlaceableLetter& letter) const;
    /// Raises view events for completed words, before the turn is submitted. Tutorials wait for these events.
    void LookForCompletedHintsForViewEvent() const;
    /// Whether the place exists and holds no letter.
    bool CanHold(const LetterPlace& place) const;
    bool IsFree(const LetterPlace& place, const QuibbletsPlaceableLetter& except) const;
    /// Returns the parent node for letters in that place.
    platform::Node& ParentFor(const LetterPlace& place) const;

    Letters letters;
    platform::Ref<QuibbletsPlaceableLetter> selectedLetter; // selected by a tap
    platform::Ref<QuibbletsGameTile> target;                // highlighted drop target
    std::vector<game::Cell> lockedDropTargets;              // if not empty, only these cells accept letters
    std::set<int> highlightedSlots;
    platform::Ref<platform::Node> DragSurface, BottomSection;
};

} // namespace client
