#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shown during startup if the account's password was changed on another device. Asks for the new password. Cannot be
/// closed until the player signs in or leaves the account.
class SignInAgainDialog : public BaseDialog {
public:
    /// `address` is the account's e-mail address. `hasGuest` says whether a guest played on this device before the
    /// sign-in; the player can then return to the guest's game.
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
