#pragma once

#include "platform/draw/Image.h"
#include "platform/input/PointerEvents.h"

namespace platform {

/// Can be tapped, and shows whether it is pressed or disabled. A disabled button also catches touches, so that nothing
/// behind it reacts to them.
class Button : public Component,
               public PointerDownHandler,
               public PointerUpHandler,
               public PointerClickHandler,
               public PointerEnterHandler,
               public PointerLeaveHandler {
public:
    static void Describe(Description& d);

    enum class Look { Normal, Pressed, Disabled };

    Signal<> tapped;
    bool interactable = true;
    /// Whether the button reacts to taps. It does not if it is disabled, or if an opacity group above it is not
    /// interactable.
    bool IsInteractable() const;
    bool ReactsToTaps() const override { return IsInteractable(); }

    // --- Looks. The face is the node's own graphic unless the layout names another.
    Ref<Graphic> face;
    Colour pressedTint{.92f, .92f, .92f, 1}, disabledTint{1, 1, 1, .5f};
    Sprite pressedSprite, disabledSprite; ///< if empty, the normal sprite is shown
    /// A node that moves down by `sinkBy` while the button is pressed.
    Ref<Node> sinking;
    float sinkBy = 0;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;

protected:
    void OnFrame() override;
    void OnDisabled() override;
    /// Called before the handlers of `tapped`.
    virtual void OnTapped() {}

private:
    void SetLook(Look next);

    Look look = Look::Normal;
    Sprite normalSprite;
    std::optional<int> pressedBy; // id of the pointer that presses the button
    bool isOver = false;
};

} // namespace platform
