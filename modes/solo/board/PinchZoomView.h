#pragma once

#include "platform/input/PointerEvents.h"
#include "ui/widgets/ZoomView.h"

namespace client {

/// Zooms into a solo board by a fixed factor with a key. The player can drag the enlarged board.
class PinchZoomView : public ZoomView, public platform::DragHandler {
public:
    static void Describe(platform::Description& d);

    /// Shows the whole board again. With a factor of 1 or less, the zoom key does nothing.
    void ResetZoom(bool isEnabled, float zoomFactor);
    /// Zooms into the board's upper left corner, or back out. Waits for the animation.
    platform::Task<void> ToggleZoom();

    void OnDrag(platform::PointerEvent& event) override;

private:
    float zoomFactor = 2;
    bool canPan = false;
};

} // namespace client
