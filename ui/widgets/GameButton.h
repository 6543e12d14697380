#pragma once

#include "platform/widgets/Button.h"

namespace client {

/// Every `<Button>` of the game's layouts: it clicks, and tells the game which one was tapped if it has an id.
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
