#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/ScreenView.h"

namespace client {

class AccountCreationFlow;

/// What the form does with the e-mail address.
enum class AccountForm { Login, CreateEmailAccount, ForgotPassword };

/// Asks for an e-mail address, and also for a password unless it was forgotten. Sends them to the service.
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
    AccountCreationFlow& CreationFlow();

    AccountForm form = AccountForm::Login;
    platform::Ref<platform::TextField> EmailText, PasswordText;
    platform::Ref<platform::Text> HeaderText, BodyText, ErrorText;
    // EmailSentDialog is shown for unknown addresses too, so that the form does not reveal which accounts exist.
    platform::Ref<platform::Node> Form, EmailSentDialog;
    platform::Ref<platform::Node> GuestButton;
    bool isBusy = false;
};

} // namespace client
