#pragma once

#include "platform/widgets/Button.h"

namespace client {

/// The `<Button>` of all game layouts. A tap plays a click, and raises a view event if the button has an id.
class GameButton : public platform::Button {
public:
    static void Describe(platform::Description& d);

    std::string EventButtonID;
    bool PlayClickSound = true;
    std::string OverrideButtonSound;

private:
    void OnTapped() override;
};

} // namespace client
