#include "ui/widgets/OffText.h"

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "platform/widgets/Button.h"

namespace client {

namespace {

/// Not on a pill or a badge that has its own colour.
bool LiesOn(const platform::Node& button, const platform::Text& text) {
    for (const platform::Node* at = text.node->Parent(); at && at != &button; at = at->Parent())
        if (at->Get<platform::Graphic>()) return false;
    return true;
}

} // namespace

void OffText::Describe(platform::Description& d) {
    d.Optional<&OffText::textWhenOff>();
    d.Optional<&OffText::isOff>(); // a copy made meanwhile must find back
}

void OffText::OnFrame() {
    const auto* button = node->Get<platform::Button>();
    const bool was = std::exchange(isOff, button && !button->IsInteractable());
    if (!isOff && !was) return;
    // Each time, since a text may be written anew meanwhile.
    const platform::Colour from = isOff ? platform::white : textWhenOff, to = isOff ? textWhenOff : platform::white;
    for (auto* text : node->GetAllBelow<platform::Text>())
        if (text->GetColour().WithOpacity(1) == from && LiesOn(*node, *text))
            text->SetColour(to.WithOpacity(text->Opacity()));
}

} // namespace client
