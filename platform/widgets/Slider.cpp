#include "platform/widgets/Slider.h"

#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

void Slider::Describe(Description& d) {
    d.Event<&Slider::changed>("changed");
    d.Optional<&Slider::value, &Slider::least, &Slider::most, &Slider::wholeNumbers, &Slider::interactable,
               &Slider::fill, &Slider::handle>();
}

void Slider::SetValue(float to) {
    to = std::clamp(to, std::min(least, most), std::max(least, most));
    if (wholeNumbers) to = std::round(to);
    if (to == value) return;
    value = to;
    Show();
    changed(value);
}

void Slider::OnPointerDown(PointerEvent& event) {
    if (!interactable) return;
    event.hasDragThreshold = false;
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    const Rect track = node->LocalRect();
    if (interactable && finger && track.width > 0)
        SetValue(least + (most - least) * std::clamp((finger->x - track.x) / track.width, 0.f, 1.f));
}

void Slider::Show() {
    const float share = most != least ? std::clamp((value - least) / (most - least), 0.f, 1.f) : 0;
    if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
    if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

} // namespace platform
