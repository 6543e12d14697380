#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"

namespace client {

/// A colour that covers the screen while scenes change. Dialogs stay above it.
class SceneTransition : public platform::Component {
public:
    /// Creates a cover directly behind the node `below`, and fades it in during the first half of `duration`. Completes
    /// when the cover is opaque.
    static platform::Task<platform::Ref<SceneTransition>>
    CrossFade(platform::Ref<platform::Node> below, platform::Seconds duration, platform::Colour colour);
    /// Fades the cover out, which reveals the new scene, then destroys the cover.
    platform::Task<void> FadeIn();

private:
    platform::Ref<platform::Image> cover;
    platform::Seconds halfDuration{};
};

} // namespace client
