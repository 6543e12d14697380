#include "modes/solo/board/PinchZoomView.h"

#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "platform/input/Input.h"
#include "state/Feature.h"

namespace client {

void PinchZoomView::Describe(platform::Description& d) { ZoomView::Describe(d); }

void PinchZoomView::ResetZoom(bool isEnabled, float factor) {
    canPan = isEnabled && Feature::IsUnlocked(KnownETs::Zoom);
    zoomFactor = factor;
    Reset();
}

platform::Task<void> PinchZoomView::ToggleZoom() {
    const platform::Timing timing{platform::Seconds(.25), platform::Ease::OutCubic};
    PlayClip("ButtonClick");
    if (IsZoomedIn()) {
        co_await ZoomTo({0, 0}, 1, timing);
    } else if (zoomFactor > 1) {
        const auto size = node->Size() * zoomFactor;
        co_await ZoomTo({size.x, -size.y}, zoomFactor, timing); // upper left corner, since ZoomTo() limits the position
    }
}

void PinchZoomView::OnDrag(platform::PointerEvent& event) {
    const bool isAlone = platform::Input::Get().Touches().size() <= 1;
    if (canPan && isAlone && IsZoomedIn()) PanBy(event.movement);
}

} // namespace client
