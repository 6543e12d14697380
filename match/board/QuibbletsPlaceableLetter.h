#pragma once

#include "match/board/DropChoice.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"

namespace client {

class TurnLetters;

/// On the tiles that players collect: it leaves the pictures in their corners free.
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
    /// The player's own tile style; null for none.
    void Wear(const game::AssetRef* style);

    /// Written by TurnLetters alone.
    LetterPlace place;
    bool isDraggable = false;
    bool IsBeingDragged() const { return isBeingDragged; }
    /// Lets go of it in the middle of a drag, as when the time is over.
    void StopDragging();

    /// What counts when the letter is dropped.
    platform::Rect TargetArea() const;
    /// Takes hold of it beside its edges, where no cell is near.
    platform::Ref<platform::Node> ExtendedGrabSurface;
    /// Larger while a finger holds it: `factor` depends on the size of the board.
    float LetterScaleFactor = 1.15f;

    // --- What became of it at the end of the turn. Each ends with its movement; the speed multiplies.
    platform::Task<void> PlayCorrectSequence(float speed);
    platform::Task<void> PlayIncorrectSequence(float speed);
    /// It is one of those that a survivor needed.
    platform::Task<void> ShowSurvivorCorrect();
    /// Into its slot at the start of a turn: one after the other, rolled in like dice from a place in the world, or
    /// tossed up.
    enum class Intro { Plain, Roll, Toss };
    platform::Task<void> PlayIntro(Intro intro, int index, platform::Vec3 rollStart);

    bool InvitesTouches() const override { return isDraggable; }
    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnDragStart(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;

    static void Describe(platform::Description& d);

private:
    void Lift(bool lifted);

    platform::Ref<TurnLetters> letters; // may be elsewhere in the tree: lessons lift letters above the board
    std::string letter;
    bool isBeingDragged = false;
    platform::Ref<platform::Text> LetterLabel;
    platform::Ref<platform::Node> Visuals, TargetRect, Resting, Lifted, WrongEdge;
    platform::Ref<platform::Image> CosmeticTile;
    platform::Ref<platform::OpacityGroup> ContainerGroup;
    platform::Ref<platform::Image> SurvivorCorrect;
};

/// The rectangle that a node covers on the screen, in the world's units.
platform::Rect WorldRect(const platform::Node& node);
/// How much of the world is in view from top to bottom.
float ViewHeight();

} // namespace client
