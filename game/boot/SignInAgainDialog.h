#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// The player has a new password, which he chose on another device: this one asks for it before the game can start. It
/// stays until he has signed in, or leaves the account.
class SignInAgainDialog : public BaseDialog {
public:
    /// Whose address it is, and whether somebody played here as a guest before him.
    static void Display(std::string address, bool hasGuest);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Close() override {}
    void OnFrame() override;
    void OnSubmitClicked() { WrapErrors(Submit()); }
    void OnForgotPasswordPressed() { WrapErrors(SendLink()); }
    void OnLeaveClicked();
    platform::Errand<void> Submit();
    platform::Errand<void> SendLink();

    platform::Ref<platform::Text> BodyText, ErrorText, LeaveText;
    platform::Ref<platform::TextField> PasswordText;
    bool isBusy = false;
};

} // namespace client
