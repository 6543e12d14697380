#pragma once

#include "platform/scene/Description.h"

namespace client {

/// The button on the home screen that opens the help pages.
class HowToPlayHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&HowToPlayHUDButton::OnClicked>(); }

private:
    void OnClicked();
};

} // namespace client
