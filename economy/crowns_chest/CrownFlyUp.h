#pragma once

#include "ui/widgets/FlyUpText.h"

namespace client {

/// Animation of a crown that rises through the screen when the player earns one.
class CrownFlyUp : public FlyUpText {
public:
    /// Plays the animation, and completes when it has ended.
    static platform::Task<void> Play(Delay delay, bool aboveDialogs);
    static void Describe(platform::Description& d);
};

} // namespace client
