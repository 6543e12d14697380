#include "platform/widgets/Slider.h"

#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

void Slider::Describe(Description& d) {
    d.Event<&Slider::changed>("changed");
    d.Optional<&Slider::value, &Slider::minValue, &Slider::maxValue, &Slider::wholeNumbers, &Slider::interactable,
               &Slider::fill, &Slider::handle>();
}

void Slider::SetValue(float to) {
    to = std::clamp(to, std::min(minValue, maxValue), std::max(minValue, maxValue));
    if (wholeNumbers) to = std::round(to);
    if (to == value) return;
    value = to;
    UpdateParts();
    changed(value);
}

void Slider::OnPointerDown(PointerEvent& event) {
    if (!interactable) return;
    event.hasDragThreshold = false;
    MoveToPointer(event);
}

void Slider::MoveToPointer(const PointerEvent& event) {
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    const Rect track = node->LocalRect();
    if (interactable && finger && track.width > 0)
        SetValue(minValue + (maxValue - minValue) * std::clamp((finger->x - track.x) / track.width, 0.f, 1.f));
}

void Slider::UpdateParts() {
    const float share = maxValue != minValue ? std::clamp((value - minValue) / (maxValue - minValue), 0.f, 1.f) : 0;
    if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
    if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

} // namespace platform
