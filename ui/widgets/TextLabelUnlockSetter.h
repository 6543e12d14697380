#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Shows the name of a feature on a label as soon as the player is loaded.
class TextLabelUnlockSetter : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    /// Sets the text. Returns false if that is not possible yet and has to be repeated later.
    bool UpdateText();

    platform::Ref<platform::Text> textLabel;
    std::string featureEntityTemplateName;
};

} // namespace client
