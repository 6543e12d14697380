#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Opens the help pages from home.
class HowToPlayHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&HowToPlayHUDButton::OnClicked>(); }

private:
    void OnClicked();
};

} // namespace client
