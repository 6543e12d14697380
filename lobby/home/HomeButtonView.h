#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// A plain button among the shortcuts on the home screen, or a row in the settings.
class HomeButtonView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(std::shared_ptr<const HomeButton> button);
    const HomeButton& Button() const { return *button; }
    /// Updates the badge, and the state of a row that is a switch.
    void Refresh();

    /// If set, called on a tap instead of the button's `open`. Switches ignore it.
    std::function<void(const HomeButton&)> onTapped;

private:
    void OnClicked();

    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Caption, BadgeText, Value;
    platform::Ref<platform::Node> Badge, SwitchOn, SwitchOff, Arrow;
    std::shared_ptr<const HomeButton> button;
};

} // namespace client
