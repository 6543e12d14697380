#pragma once

#include "platform/core/Colour.h"
#include "platform/scene/Component.h"

namespace platform {
class Text;
}

namespace client {

/// Makes the white texts of a button dark while its background is pale, so that they stay readable. The background may
/// be pale always, or only while the button is disabled.
class ButtonTextContrast : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Colour textWhenOn = platform::white, textWhenOff = platform::black;

private:
    void OnEnabled() override { texts.reset(); } // finds the texts again, since the button may have other texts now
    void OnFirstFrame() override { OnFrame(); }
    void OnFrame() override;

    /// The texts directly on the button's background; found on first use.
    std::optional<std::vector<platform::Ref<platform::Text>>> texts;
    bool isOff = false;
};

} // namespace client
