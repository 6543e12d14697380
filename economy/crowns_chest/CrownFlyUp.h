#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"

namespace client {

/// A crown that rises through the screen once, when the player has earned one.
class CrownFlyUp : public platform::Component {
public:
    /// Ends when the crown is gone. With `system` it flies above the dialogs.
    static platform::Task<void> Play(std::chrono::milliseconds delay, bool system);
    static void Describe(platform::Description& d) { d.Bind<&CrownFlyUp::CurrencyDisplayGroup>(); }

private:
    platform::Task<void> Begin();
    platform::Ref<platform::OpacityGroup> CurrencyDisplayGroup;
};

} // namespace client
