#pragma once

#include "platform/scene/Component.h"

namespace client {

/// Shows a cosmetic avatar in a frame, which distinguishes it from the game's free avatars.
class AvatarFrameWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Set(const game::AssetRef& icon);

private:
    platform::Ref<platform::Node> avatarIcon;
};

} // namespace client
