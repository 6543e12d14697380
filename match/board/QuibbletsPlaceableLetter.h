#pragma once

#include "match/board/DropChoice.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"

namespace client {

class TurnLetters;

/// Scale of letters on collectible tiles, which have pictures in their corners.
constexpr float StyledLetterScale = .84f;

/// A letter that the player can move. It follows the finger; TurnLetters decides where it goes.
class QuibbletsPlaceableLetter : public platform::Component,
                                 public platform::PointerDownHandler,
                                 public platform::PointerUpHandler,
                                 public platform::DragStartHandler,
                                 public platform::DragHandler,
                                 public platform::DragEndHandler {
public:
    void Init(TurnLetters& owner, std::string letter);
    const std::string& Letter() const { return letter; }
    /// Shows the letter on a tile of this style; null for the normal tile.
    void SetTileStyle(const game::AssetRef* style);

    /// Only TurnLetters may change the place.
    LetterPlace place;
    bool isDraggable = false;
    bool IsBeingDragged() const { return isBeingDragged; }
    /// Ends a drag, e.g. when the time is over.
    void StopDragging();

    /// Enlarges the letter as if it were being dragged, or restores its size.
    void Lift(bool lifted);

    /// Returns the rectangle that decides where the letter is dropped.
    platform::Rect TargetArea() const;
    /// Extends the touch area beyond the letter's edges. Inactive while the letter lies on a cell.
    platform::Ref<platform::Node> ExtendedGrabSurface;
    /// Scale while the letter is held; depends on the size of the board.
    float LetterScaleFactor = 1.15f;

    // --- Animations at the end of the turn. `speed` is a factor; 1 is the normal speed.
    platform::Task<void> PlayCorrectSequence(float speed);
    platform::Task<void> PlayIncorrectSequence(float speed);
    /// In a survivor round, shows that the letter counts towards the goal.
    platform::Task<void> ShowSurvivorCorrect();
    /// The animation with which new letters appear in the tray: they pop up one after the other, roll from `rollStart`
    /// like dice, or are tossed up.
    enum class Intro { Plain, Roll, Toss };
    platform::Task<void> PlayIntro(Intro intro, int index, platform::Vec3 rollStart);

    bool ReactsToTaps() const override { return isDraggable; }
    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnDragStart(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;

    static void Describe(platform::Description& d);

private:
    /// Receives the taps and drags of this letter. Stored here, since tutorials can move the letter to a node outside
    /// the board.
    platform::Ref<TurnLetters> turnLetters;
    std::string letter;
    bool isBeingDragged = false;
    platform::Vec2 pressPosition; // where the letter was pressed, in screen coordinates
    platform::Ref<platform::Text> LetterLabel;
    platform::Ref<platform::Node> Visuals, TargetRect, Resting, Lifted, WrongEdge;
    platform::Ref<platform::Image> CosmeticTile;
    platform::Ref<platform::OpacityGroup> ContainerGroup;
    platform::Ref<platform::Image> SurvivorCorrect;
};

/// Returns the node's rectangle on the screen, in world units.
platform::Rect WorldRect(const platform::Node& node);
/// Returns the height of the screen in world units.
float ViewHeight();

} // namespace client
