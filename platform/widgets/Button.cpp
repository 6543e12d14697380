#include "platform/widgets/Button.h"

#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"

namespace platform {

void Button::Describe(Description& d) {
    d.Event<&Button::tapped>("tap");
    d.Optional<&Button::interactable, &Button::face, &Button::pressedTint, &Button::disabledTint,
               &Button::pressedSprite, &Button::disabledSprite, &Button::sinking, &Button::sinkBy>();
    // Listed here so that copies of a button get these fields. The copy of a pressed button needs them to return to its
    // normal look.
    d.Optional<&Button::look, &Button::normalSprite>();
}

bool Button::IsInteractable() const {
    if (!interactable || !IsEnabled()) return false;
    for (const Node* at = node.Get(); at; at = at->Parent())
        if (const auto* group = at->Get<OpacityGroup>(); group && group->IsEnabled() && !group->interactable)
            return false;
    return true;
}

void Button::OnPointerDown(PointerEvent& event) {
    if (!pressedBy) pressedBy = event.pointer;
}

void Button::OnPointerUp(PointerEvent& event) {
    if (pressedBy == event.pointer) pressedBy.reset();
}

void Button::OnPointerEnter(PointerEvent&) { isOver = true; }
void Button::OnPointerLeave(PointerEvent&) { isOver = false; }

void Button::OnPointerClick(PointerEvent&) {
    if (!IsInteractable()) return;
    OnTapped();
    tapped();
}

void Button::OnFrame() {
    SetLook(!IsInteractable() ? Look::Disabled : pressedBy && isOver ? Look::Pressed : Look::Normal);
}

void Button::OnDisabled() {
    pressedBy.reset();
    isOver = false;
    if (look == Look::Pressed) SetLook(Look::Normal);
}

void Button::SetLook(Look next) {
    if (next == look) return;
    const Look previous = std::exchange(look, next);
    if (sinking && sinkBy != 0) {
        const float down = float(next == Look::Pressed) - float(previous == Look::Pressed);
        sinking->SetAnchoredPosition(sinking->AnchoredPosition() - Vec2{0, down * sinkBy});
    }
    Graphic* graphic = face ? face.Get() : node->Get<Graphic>();
    if (!graphic) return;

    const auto tint = [this](Look of) {
        return of == Look::Normal ? white : of == Look::Pressed ? pressedTint : disabledTint;
    };
    const Colour from = tint(previous), to = tint(next), colour = graphic->GetColour();
    const auto rescale = [](float value, float oldTint, float newTint) {
        return oldTint > 0 ? value / oldTint * newTint : value;
    };
    if (from != to)
        graphic->SetColour({rescale(colour.r, from.r, to.r), rescale(colour.g, from.g, to.g),
                            rescale(colour.b, from.b, to.b), rescale(colour.a, from.a, to.a)});

    auto* image = dynamic_cast<Image*>(graphic);
    if (!image || (!pressedSprite && !disabledSprite)) return;
    if (previous == Look::Normal) normalSprite = image->sprite;
    const Sprite& stateSprite = next == Look::Pressed ? pressedSprite : disabledSprite;
    image->sprite = next != Look::Normal && stateSprite ? stateSprite : normalSprite;
}

} // namespace platform
