#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows a short message that the subscription has begun.
class SubscriptionCelebrationSplash : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(bool isSystemDialog);
    static void Describe(platform::Description& d);

private:
    void Show() override { WrapErrors(Play()); }
    platform::Task<void> Play();

    platform::Ref<platform::OpacityGroup> CanvasUnderlay;
    int HoldDelayMS = 1600;
};

/// Explains what the subscription includes, what it costs and how to cancel it.
class SubscriptionInformationDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> MainTextLabel;
};

} // namespace client
