#pragma once

#include "platform/core/Colour.h"
#include "platform/scene/Component.h"

namespace platform {
class Text;
}

namespace client {

/// Stands beside a button with a pale face, or one that turns pale while it cannot be pressed: what is written on it in
/// white becomes dark enough to be read.
class FaceText : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Colour textWhenOn = platform::white, textWhenOff = platform::black;

private:
    void OnEnabled() override { texts.reset(); } // others may stand there since
    void OnFirstFrame() override { OnFrame(); }
    void OnFrame() override;

    std::optional<std::vector<platform::Ref<platform::Text>>> texts; // on the face, found when they are first needed
    bool isOff = false;
};

} // namespace client
