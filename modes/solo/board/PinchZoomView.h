#pragma once

#include "platform/input/PointerEvents.h"
#include "ui/widgets/ZoomView.h"

namespace client {

/// Holds a solo board: a key enlarges it by one factor, a finger moves it then.
class PinchZoomView : public ZoomView, public platform::DragHandler {
public:
    static void Describe(platform::Description& d);

    /// The whole board again. A factor of 1 or less means that the key does nothing.
    void ResetZoom(bool isEnabled, float zoomFactor);
    /// To the board's upper left corner and back. Ends with the movement.
    platform::Task<void> ToggleZoom();

    void OnDrag(platform::PointerEvent& event) override;

private:
    float zoomFactor = 2;
    bool canPan = false;
};

} // namespace client
