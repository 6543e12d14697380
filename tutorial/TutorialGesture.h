#pragma once

#include "platform/scene/Description.h"

namespace client {

/// An animated finger or arrow that shows the player what to do. The layout defines the animation.
class TutorialGesture : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&TutorialGesture::GestureName>(); }
    std::string GestureName;
};

} // namespace client
