#pragma once

#include "platform/core/Colour.h"
#include "platform/scene/Component.h"

namespace platform {
class Text;
}

namespace client {

/// For a button with a pale background, or one that turns pale while it is disabled: makes its white texts dark enough
/// to read.
class ButtonTextContrast : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Colour textWhenOn = platform::white, textWhenOff = platform::black;

private:
    void OnEnabled() override { texts.reset(); } // there may be other texts now
    void OnFirstFrame() override { OnFrame(); }
    void OnFrame() override;

    std::optional<std::vector<platform::Ref<platform::Text>>> texts; // on the background, found on first use
    bool isOff = false;
};

} // namespace client
