#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"

namespace client {

/// A colour that covers the screen while scenes change. Dialogs stay above it.
class SceneTransition : public platform::Component {
public:
    /// Fades the cover in, drawn directly behind the node `below`. Completes when the cover is opaque, after half the
    /// duration.
    static platform::Task<platform::Ref<SceneTransition>>
    CrossFade(platform::Ref<platform::Node> below, platform::Seconds duration, platform::Colour colour);
    /// Fades the cover out, so that the new scene appears, and destroys it.
    platform::Task<void> FadeIn();

private:
    platform::Ref<platform::Image> cover;
    platform::Seconds halfDuration{};
};

} // namespace client
