#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"

namespace client {

/// Asks the player for one to five stars. After fewer than five, asks on a second page what could be better.
class RateAppSoftPromptDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* Asset = "UI/Dialogs/RateAppSoftPromptDialog";

    /// Returns whether the player gave five stars.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void OnStarClicked(int amount);
    void OnFeedbackClicked();
    void OnFeedbackDismissed() { Close(); }

    platform::Ref<platform::OpacityGroup> RateGroup, FeedbackGroup;
    platform::Ref<platform::Text> HeaderText, RateBodyText, RateCTAText, FeedbackBodyText, FeedbackCTAText,
        CancelButtonLabel, FeedbackButtonLabel;
    int starAmount = 0;
    bool gaveFeedback = false;
};

} // namespace client
