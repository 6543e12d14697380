#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Points at a button of the match and explains it, until the player continues.
class MatchFeaturePrompt : public platform::Component {
public:
    platform::Task<void> Show(platform::Ref<platform::Node> button, std::string text);
    /// Closes the prompt as if the player had read it. Returns whether it was open.
    bool Close();

    static void Describe(platform::Description& d);

private:
    void OnContinueClicked() { Close(); }
    void OnLateFrame() override { PointAtButton(); }
    void HighlightButton();
    void PointAtButton();

    platform::Ref<platform::Node> button, container, textPanel, arrow, ring;
    platform::Ref<platform::Node> letters;           // the player's letters, which the text must not cover
    platform::Ref<platform::Node> highlightedButton; // copy of the button above the dimmed screen
    platform::Ref<platform::Text> bodyText;
    platform::Promise<void> dismissed;
};

} // namespace client
