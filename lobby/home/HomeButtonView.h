#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// A shortcut or a settings line that is a plain button.
class HomeButtonView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(std::shared_ptr<const HomeButton> button);
    const HomeButton& Button() const { return *button; }
    /// Updates the badge and the switch.
    void Refresh();

    /// Handles taps in place of the button's own `open`; switches ignore it.
    std::function<void(const HomeButton&)> onTapped;

private:
    void OnClicked();

    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Caption, BadgeText, Value;
    platform::Ref<platform::Node> Badge, SwitchOn, SwitchOff, Arrow;
    std::shared_ptr<const HomeButton> button;
};

} // namespace client
