#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Explains why the game sends notifications. Shown before the operating system asks for permission.
class PushNotificationPromptDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player allows notifications.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnOkClicked() { WrapErrors(Ask()); }
    platform::Task<void> Ask();
    bool isBusy = false;
};

void RegisterNotificationPrompt(Features& features);
/// Simulates the notifications of a phone on a desktop. Shows each local notification in a dialog when it is due.
/// Assumes that the player has already allowed notifications.
void SimulateNotifications();

} // namespace client
