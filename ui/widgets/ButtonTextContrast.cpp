#include "ui/widgets/ButtonTextContrast.h"

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "platform/widgets/Button.h"

namespace client {

namespace {

/// Whether the button itself is the background of the text. False for the text of a badge, which has its own
/// background.
bool IsBackgroundOf(const platform::Node& button, const platform::Text& text) {
    for (const platform::Node* at = text.node->Parent(); at && at != &button; at = at->Parent())
        if (at->Get<platform::Graphic>()) return false;
    return true;
}

} // namespace

void ButtonTextContrast::Describe(platform::Description& d) {
    d.Optional<&ButtonTextContrast::textWhenOn, &ButtonTextContrast::textWhenOff>();
    // No layout sets this field. It is listed so that a copy of the component receives it, and knows which colour its
    // texts have.
    d.Optional<&ButtonTextContrast::isOff>();
}

void ButtonTextContrast::OnFrame() {
    const auto* button = node->Get<platform::Button>();
    const platform::Colour previousColour = isOff ? textWhenOff : textWhenOn;
    isOff = button && !button->IsInteractable();
    const platform::Colour colour = isOff ? textWhenOff : textWhenOn;
    if (colour == platform::white && previousColour == platform::white) return;
    if (!texts) {
        texts.emplace();
        for (auto* text : node->GetAllBelow<platform::Text>())
            if (IsBackgroundOf(*node, *text)) texts->emplace_back(text);
    }
    // Runs in every frame, since other code changes the colours too.
    for (const auto& text : *texts) {
        if (!text) continue;
        const platform::Colour currentColour = text->GetColour().WithOpacity(1);
        if (currentColour != colour && (currentColour == platform::white || currentColour == previousColour))
            text->SetColour(colour.WithOpacity(text->Opacity()));
    }
}

} // namespace client
