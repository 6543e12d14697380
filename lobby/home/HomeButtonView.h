#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Shows a HomeButton: a shortcut on the home screen, or a row in the settings.
class HomeButtonView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(std::shared_ptr<const HomeButton> button);
    const HomeButton& Button() const { return *button; }
    /// Updates the badge. If the button is a switch, also shows whether it is on.
    void Refresh();

    /// If set, a tap calls this function instead of the button's `open`. It is not called for switches.
    std::function<void(const HomeButton&)> onTapped;

private:
    void OnClicked();

    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Caption, BadgeText, Value;
    platform::Ref<platform::Node> Badge, SwitchOn, SwitchOff, Arrow;
    std::shared_ptr<const HomeButton> button;
};

} // namespace client
