#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"

namespace client {

/// A colour that covers the whole screen while scenes change behind it.
class SceneTransition : public platform::Component {
public:
    /// Ends once the screen is covered, after half the duration.
    static platform::Task<platform::Ref<SceneTransition>> CrossFade(platform::Seconds duration,
                                                                    platform::Colour colour);
    /// The other half; the cover is gone afterwards.
    platform::Task<void> FadeIn();

private:
    platform::Ref<platform::Image> cover;
    platform::Seconds halfDuration{};
};

} // namespace client
