#pragma once

#include "platform/input/PointerEvents.h"

namespace platform {

/// A value between `minValue` and `maxValue`, shown by a bar or a handle and set by dragging.
class Slider : public Component, public PointerDownHandler, public DragHandler {
public:
    static void Describe(Description& d);

    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    bool interactable = true; ///< false: read-only
    Ref<Node> fill;           ///< bar that reaches from the left to the value
    Ref<Node> handle;         ///< knob that stands at the value

    float Value() const { return value; }
    void SetValue(float to);
    /// Sends the new value, whether the player or code has changed it.
    Signal<float> changed;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { MoveToPointer(event); }

private:
    void OnCreated() override { UpdateParts(); }
    void MoveToPointer(const PointerEvent& event);
    void UpdateParts();

    float value = 0;
};

} // namespace platform
