#pragma once

#include "ui/widgets/FlyUpText.h"

namespace client {

/// A crown that rises through the screen once, when the player has earned one.
class CrownFlyUp : public FlyUpText {
public:
    /// Returns once the crown is gone. `system` draws it above the dialogs.
    static platform::Task<void> Play(Delay delay, bool system);
    static void Describe(platform::Description& d);
};

} // namespace client
