#pragma once

#include "platform/widgets/Button.h"

namespace client {

/// The class behind `<Button>` in all layouts of the game.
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
