#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"

namespace client {

/// A gift that flies to the middle of the screen, grows until it covers the whole screen, and disappears.
class FlyingGift : public platform::Component {
public:
    /// Starts the animation at a position in world coordinates. Completes when the gift has disappeared.
    static platform::Task<void> FlyToCenterScreen(platform::Ref<platform::Node> container, platform::Vec3 position);
    platform::Task<void> Fly();

    static void Describe(platform::Description& d) { d.Bind<&FlyingGift::GiftIcon, &FlyingGift::MainCanvasGroup>(); }

private:
    platform::Ref<platform::Image> GiftIcon;
    platform::Ref<platform::OpacityGroup> MainCanvasGroup;
};

} // namespace client
