#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Points at a button of the match and says what it is for, until the player goes on.
class MatchFeaturePrompt : public platform::Component {
public:
    platform::Task<void> Show(platform::Ref<platform::Node> button, std::string text);
    /// Closes the prompt as if the player had read it. Whether one was there.
    bool Close();

    static void Describe(platform::Description& d);

private:
    void OnContinueClicked() { Close(); }
    void OnLateFrame() override { PointAtButton(); }
    void LightUpButton();
    void PointAtButton();

    platform::Ref<platform::Node> button, container, textPanel, arrow, ring;
    platform::Ref<platform::Node> letters;   // are not covered: what is said may be about them
    platform::Ref<platform::Node> litButton; // looks like the button, and lies over the dimmed screen
    platform::Ref<platform::Text> bodyText;
    platform::Promise<void> promise;
};

} // namespace client
