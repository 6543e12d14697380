#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A bubble that fades in with a text, stays for a while and fades out again.
class Tooltip : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Completes when the bubble is gone. If one is already shown, only its text changes.
    platform::Task<void> ShowAsync(std::string text);
    void Show(std::string text) { WrapErrors(ShowAsync(std::move(text))); }
    void Hide();

    // --- For layouts: a text of the general sheet, and a feature that is still locked.
    void ShowLocKey(std::string locKey);
    void ShowFeatureLockedText(std::string featureEntityTemplateName);

private:
    platform::Ref<platform::OpacityGroup> TooltipCanvasGroup;
    platform::Ref<platform::Text> TooltipText;
    float FullyVisibleDurationSeconds = 1.25f;
    bool isShowing = false;
};

} // namespace client
