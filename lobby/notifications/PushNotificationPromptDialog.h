#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Explains what notifications are for, before the system asks for permission.
class PushNotificationPromptDialog : public AnswerDialog<bool> {
public:
    /// Returns whether notifications are allowed.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnOkClicked() { WrapErrors(Ask()); }
    platform::Task<void> Ask();
    bool isBusy = false;
};

void RegisterNotificationPrompt(Features& features);
/// Simulates a phone's notifications: shows local notifications in a dialog when they are due. The game has asked for
/// permission already.
void SimulateNotifications();

} // namespace client
