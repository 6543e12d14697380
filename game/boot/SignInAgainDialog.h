#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Asks for the new password after it was changed on another device, before the game can start. The dialog stays until
/// the player signs in or leaves the account.
class SignInAgainDialog : public BaseDialog {
public:
    /// `address` is the account's email address. `hasGuest` is set if a guest played here before.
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
