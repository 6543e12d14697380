#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A panel with settings that opens above a screen.
class HamburgerSettingsWindow : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&HamburgerSettingsWindow::Display, &HamburgerSettingsWindow::OnCloseClicked>();
    }

    void Display() { node->SetActive(true); }
    void Hide() { node->SetActive(false); }
    void OnCloseClicked() { Hide(); }
};

} // namespace client
