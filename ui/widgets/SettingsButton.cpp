#include "ui/widgets/SettingsButton.h"

#include "platform/widgets/Button.h"

namespace client {

void SettingsButton::OnCreated() {
    if (auto* button = node->Get<platform::Button>())
        button->tapped.Add(*this, [] {
            if (OpenSettings) OpenSettings();
        });
}

} // namespace client
