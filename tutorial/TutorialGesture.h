#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A finger or an arrow that shows what to do, animated by its layout.
class TutorialGesture : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&TutorialGesture::GestureName>(); }
    std::string GestureName;
};

} // namespace client
