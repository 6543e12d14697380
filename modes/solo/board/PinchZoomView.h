#pragma once

#include "platform/input/PointerEvents.h"
#include "ui/widgets/ZoomView.h"

namespace client {

/// Enlarges a solo board by a fixed factor when the player presses the keyboard's zoom key. Pinching has no effect. The
/// player can drag the enlarged board.
class PinchZoomView : public ZoomView, public platform::DragHandler {
public:
    static void Describe(platform::Description& d);

    /// Shows the whole board, and sets by how much the zoom key enlarges it. With a `zoomFactor` of 1 or less, the key
    /// enlarges nothing. `isEnabled`: whether the player can drag the enlarged board.
    void ResetZoom(bool isEnabled, float zoomFactor);
    /// Enlarges the board's upper left corner, or shows the whole board again. Returns after the animation.
    platform::Task<void> ToggleZoom();

    void OnDrag(platform::PointerEvent& event) override;

private:
    float zoomFactor = 2;
    bool canPan = false;
};

} // namespace client
