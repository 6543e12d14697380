#include "ui/widgets/ToggleGrayscale.h"

#include "platform/scene/Description.h"

namespace client {

void ToggleGrayscale::Describe(platform::Description& d) {
    d.Optional<&ToggleGrayscale::Images, &ToggleGrayscale::Buttons, &ToggleGrayscale::TintImages,
               &ToggleGrayscale::TintColor, &ToggleGrayscale::Enable, &ToggleGrayscale::Disable>();
    // Listed here so that a copy of the node gets the original colours as well.
    d.Optional<&ToggleGrayscale::OriginalColors>();
}

void ToggleGrayscale::OnCreated() {
    if (!OriginalColors.empty()) return;
    for (const auto& image : TintImages) OriginalColors.push_back(image ? image->GetColour() : platform::white);
}

void ToggleGrayscale::Enable() {
    for (const auto& image : Images)
        if (image) image->grey = true;
    for (const auto& button : Buttons)
        if (button) button->SetEnabled(false);
    for (const auto& image : TintImages)
        if (image) image->SetColour(TintColor);
}

void ToggleGrayscale::Disable() {
    for (const auto& image : Images)
        if (image) image->grey = false;
    for (const auto& button : Buttons)
        if (button) button->SetEnabled(true);
    for (size_t i = 0; i < std::min(TintImages.size(), OriginalColors.size()); ++i)
        if (TintImages[i]) TintImages[i]->SetColour(OriginalColors[i]);
}

} // namespace client
