#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Explains why the game sends notifications. Shown before the operating system asks for permission.
class PushNotificationPromptDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog. Returns whether the player allows notifications.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnOkClicked() { WrapErrors(Ask()); }
    platform::Task<void> Ask();
    bool isBusy = false;
};

void RegisterNotificationPrompt(Features& features);
/// Simulates the notifications of a phone on a desktop. When a local notification is due and the player is on the home
/// screen, shows it in a dialog. If several are due, shows only the latest.
void SimulateNotifications();

} // namespace client
