#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// A shortcut or a line of the settings that is nothing but a button.
class HomeButtonView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(std::shared_ptr<const HomeButton> button);
    const HomeButton& Button() const { return *button; }
    /// Asks for the number on it, and whether it is on.
    void Refresh();

    /// Takes taps over; without it a tap opens at once what the button stands for.
    std::function<void(const HomeButton&)> onTapped;

private:
    void OnClicked();

    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Caption, BadgeText, Value;
    platform::Ref<platform::Node> Badge, SwitchOn, SwitchOff, Arrow;
    std::shared_ptr<const HomeButton> button;
};

} // namespace client
