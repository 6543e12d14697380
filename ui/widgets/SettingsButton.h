#pragma once

#include "platform/scene/Component.h"

namespace client {

/// Opens the settings when the button on its node is tapped.
class SettingsButton : public platform::Component {
public:
    /// The function that opens the settings. While it is not set, the button does nothing.
    static inline std::function<void()> OpenSettings;

private:
    void OnCreated() override;
};

} // namespace client
