#pragma once

#include "platform/draw/Image.h"
#include "ui/widgets/GameButton.h"

namespace client {

/// Makes part of a screen look disabled, and disables its buttons. Turns `Images` grey. Tints `TintImages` with
/// `TintColor` instead, since grey would not be visible on them.
class ToggleGrayscale : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the disabled look, and disables the buttons.
    void Enable();
    /// Restores the normal look, and enables the buttons.
    void Disable();

private:
    void OnCreated() override;

    std::vector<platform::Ref<platform::Image>> Images, TintImages;
    std::vector<platform::Ref<GameButton>> Buttons;
    platform::Colour TintColor = platform::Colour::FromBytes(88, 88, 88);
    std::vector<platform::Colour> OriginalColors; // the original colour of each image in TintImages
};

} // namespace client
