#pragma once

#include "ui/widgets/FlyUpText.h"

namespace client {

/// A crown that rises through the screen once, when the player has earned one.
class CrownFlyUp : public FlyUpText {
public:
    /// Ends when the crown is gone. With `system` it flies above the dialogs.
    static platform::Task<void> Play(Delay delay, bool system);
    static void Describe(platform::Description& d);
};

} // namespace client
