#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Says what messages are good for, before the device itself asks whether the player wants them.
class PushNotificationPromptDialog : public AnswerDialog<bool> {
public:
    /// Whether the device can be reached afterwards.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnOkClicked() { WrapErrors(Ask()); }
    platform::Task<void> Ask();
    bool isBusy = false;
};

void RegisterNotificationPrompt(Features& features);
/// Plays the part of a phone's system: shows the device's own messages when their time has come. Whether they may come
/// the game has asked already.
void ShowMessageSheets();

} // namespace client
