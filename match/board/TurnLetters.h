#pragma once

#include "match/board/DropChoice.h"
#include "match/turn/BoardPart.h"
#include "match/turn/LocalTurnState.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// The letters that the player moves in his turn, and where each of them lies: in the tray, in the trash or on a cell,
/// the neighbours that it knows.
class TurnLetters : public BoardPart {
public:
    platform::Signal<> touched; // he takes one into his hand
    platform::Signal<> moved;   // he has put it down

    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    const Letters& All() const { return letters; }
    Letters On(LetterPlace::Kind kind) const;

    // --- A turn's letters come and go.
    void Clear();
    void Restore(const std::vector<LocallyPlacedLetter>& saved);
    /// Into the first free slots of the tray. Those of an instant swap are tossed up there.
    platform::Task<void> AnimateNewLetters(std::vector<std::string> newLetters, bool areTossed = false);
    void Remove(platform::Ref<QuibbletsPlaceableLetter> letter);
    std::vector<LocallyPlacedLetter> ToSaved() const;
    /// Of the tray; its last slot when there is none.
    LetterPlace FirstFreeSlot() const;
    /// Whoever quits now finds them as they lie.
    void Keep() { Played().KeepLetters(ToSaved()); }

    // --- Moving them
    void EnableLetterTray() { SetDraggable(true); }
    void DisableLetterTray();
    /// What a finger holds goes back to the tray.
    void TakeBackDragged();
    /// The one way in which a letter changes its place. It glides there.
    void MoveLetter(QuibbletsPlaceableLetter& letter, LetterPlace to);
    /// A power-up knows where it belongs: it lies there at once, and is seen flying there. A letter that lay on the
    /// cell takes its place in the tray.
    platform::Task<void> AnimateAttach(QuibbletsPlaceableLetter& letter, game::Cell cell);
    /// Lets a letter that was wrong fly in a bow into the tray. Ends when it lies there.
    platform::Task<void> FlyHome(QuibbletsPlaceableLetter& letter, int slot, float speed);
    /// Whether letters that lie on the board can be moved.
    void SetActiveLettersDraggable(bool draggable);
    /// Whether letters in the tray can be moved.
    void SetTrayDraggable(bool draggable);

    // --- For lessons
    /// Where letters are while they are dragged.
    platform::Node& Surface() const { return *DragSurface; }
    /// Letters can be put on these cells only, which pulse.
    void SetLockedDropTargets(std::vector<game::Cell> cells);
    void ClearLockedDropTargets() { SetLockedDropTargets({}); }
    const std::vector<game::Cell>& LockedDropTargets() const { return lockedDropTargets; }
    /// Letters go back to these slots of the tray only, and only the letters there can be moved.
    void HighlightSlots(std::set<int> slots);
    const std::set<int>& HighlightedSlots() const { return highlightedSlots; }
    void ClearSlotHighlights();

    // --- Called by the letters
    /// Under the finger there would be nothing to see of a letter, nor of the cell that takes it. All in world units.
    float HeightAboveFinger(float fingerY) const;
    void OnLetterBeganDragging(QuibbletsPlaceableLetter& letter);
    void OnLetterDragged(QuibbletsPlaceableLetter& letter);
    void OnLetterDropped(QuibbletsPlaceableLetter& letter);
    /// It waits for a tap on the cell that it should go to.
    void OnLetterTapped(QuibbletsPlaceableLetter& letter);
    /// Called by the board: whether a letter has waited for this tap, a point on the screen.
    bool TakeTap(platform::Vec2 point);

    static void Describe(platform::Description& d);

private:
    /// The cell that would take the letter in the hand, if any.
    void LightTarget(const QuibbletsPlaceableLetter& letter, QuibbletsGameTile* tile);
    void DimTarget();
    void Drop(QuibbletsPlaceableLetter& letter, LetterPlace chosen);
    QuibbletsPlaceableLetter& Add(std::string letter, LetterPlace place);
    void SetDraggable(bool draggable);
    DropScene SceneFor(const QuibbletsPlaceableLetter& letter) const;
    /// Lessons wait for words that are right before they are submitted.
    void LookForCompletedHintsForViewEvent() const;
    /// Whether there is such a place, and no letter in it.
    bool CanHold(const LetterPlace& place) const;
    bool IsFree(const LetterPlace& place, const QuibbletsPlaceableLetter& except) const;
    /// The node that letters of that place lie in.
    platform::Node& Bed(const LetterPlace& place) const;

    Letters letters;
    platform::Ref<QuibbletsPlaceableLetter> tapped; // waits
    platform::Ref<QuibbletsGameTile> target;        // lit
    std::vector<game::Cell> lockedDropTargets;      // none: every free cell
    std::set<int> highlightedSlots;
    platform::Ref<platform::Node> DragSurface, BottomSection;
};

} // namespace client
