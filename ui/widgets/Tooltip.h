#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A speech bubble with a text. It fades in, stays for a while and fades out again.
class Tooltip : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the tooltip, and completes when it has disappeared. If it is already shown, replaces its text and
    /// completes immediately.
    platform::Task<void> ShowAsync(std::string text);
    void Show(std::string text) { WrapErrors(ShowAsync(std::move(text))); }
    void Hide();

    // --- For buttons in layouts: show a text of the General sheet, or that a feature is still locked.
    void ShowLocKey(std::string locKey);
    void ShowFeatureLockedText(std::string featureEntityTemplateName);

private:
    platform::Ref<platform::OpacityGroup> TooltipCanvasGroup;
    platform::Ref<platform::Text> TooltipText;
    float FullyVisibleDurationSeconds = 1.25f;
    bool isShowing = false;
};

} // namespace client
