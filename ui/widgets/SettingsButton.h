#pragma once

#include "platform/scene/Component.h"

namespace client {

/// Makes the button on its node open the settings.
class SettingsButton : public platform::Component {
public:
    /// Set by the feature that has the settings.
    static inline std::function<void()> OpenSettings;

private:
    void OnCreated() override;
};

} // namespace client
