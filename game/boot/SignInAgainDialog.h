#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Asks for the new password if it was changed on another device.
class SignInAgainDialog : public BaseDialog {
public:
    /// Opens the dialog. `hasGuest` is true if a guest played on this device before the sign-in.
    static void Display(std::string address, bool hasGuest);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Close() override {}
    void OnFrame() override;
    void OnSubmitClicked() { WrapErrors(Submit()); }
    void OnForgotPasswordPressed() { WrapErrors(SendPasswordLink()); }
    void OnLeaveClicked();
    platform::DetachedTask<void> Submit();
    platform::DetachedTask<void> SendPasswordLink();

    platform::Ref<platform::Text> BodyText, ErrorText, LeaveText;
    platform::Ref<platform::TextField> PasswordText;
    bool isBusy = false;
};

} // namespace client
