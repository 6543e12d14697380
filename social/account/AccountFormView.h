#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/ScreenView.h"

namespace client {

class AccountCreationFlow;

/// What the form does with the e-mail address.
enum class AccountForm { Login, CreateEmailAccount, ForgotPassword };

/// Asks for an address, and for a password where one is needed, and sends them.
class AccountFormView : public ScreenView {
public:
    static constexpr const char *LoginId = "LoginView", *CreateEmailAccountId = "CreateEmailAccountView",
                                *ForgotPasswordId = "ForgotPasswordView";

    void OnShowing(bool back) override;
    static void Describe(platform::Description& d);

private:
    void OnSubmitClicked() { WrapErrors(Submit()); }
    void OnForgotPasswordPressed() { ShowScreen(ForgotPasswordId); }
    void OnGuestClicked() { WrapErrors(ReturnToGuest()); }
    platform::DetachedTask<void> ReturnToGuest();
    platform::DetachedTask<void> Submit();
    AccountCreationFlow& Flow();

    AccountForm form = AccountForm::Login;
    platform::Ref<platform::TextField> EmailText, PasswordText;
    platform::Ref<platform::Text> HeaderText, BodyText, ErrorText;
    platform::Ref<platform::Node> Form, EmailSentDialog; // once an e-mail is sent, the dialog replaces the form
    platform::Ref<platform::Node> GuestButton;
    bool isBusy = false;
};

} // namespace client
