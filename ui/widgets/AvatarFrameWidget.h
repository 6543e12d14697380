#pragma once

#include "platform/scene/Component.h"

namespace client {

/// A cosmetic avatar, in the frame that distinguishes it from the game's own pictures.
class AvatarFrameWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Set(const game::AssetRef& icon);

private:
    platform::Ref<platform::Node> avatarIcon;
};

} // namespace client
