#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Names a feature on a label, as soon as there is a player whose content knows it.
class TextLabelUnlockSetter : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    /// Whether there is nothing left to wait for.
    bool UpdateText();

    platform::Ref<platform::Text> textLabel;
    std::string featureEntityTemplateName;
};

} // namespace client
