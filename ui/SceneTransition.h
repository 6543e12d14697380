#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"

namespace client {

/// A colour that covers the screen while scenes change behind it. What asks the player something stays above it.
class SceneTransition : public platform::Component {
public:
    /// Right below a canvas. Ends once everything there is covered, after half the duration.
    static platform::Task<platform::Ref<SceneTransition>>
    CrossFade(platform::Ref<platform::Node> below, platform::Seconds duration, platform::Colour colour);
    /// Uncovers what is there now; the cover is gone afterwards.
    platform::Task<void> FadeIn();

private:
    platform::Ref<platform::Image> cover;
    platform::Seconds halfDuration{};
};

} // namespace client
