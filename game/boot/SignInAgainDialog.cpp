#include "game/boot/SignInAgainDialog.h"

#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "game/boot/LocalIdentity.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/ChangePasswordDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

namespace {
struct SignInAgainParams : BaseDialogParams {
    std::string address;
    bool hasGuest = false;
};
} // namespace

void SignInAgainDialog::Describe(platform::Description& d) {
    using Dialog = SignInAgainDialog;
    BaseDialog::Describe(d);
    d.Bind<&Dialog::BodyText, &Dialog::ErrorText, &Dialog::LeaveText, &Dialog::PasswordText, &Dialog::OnSubmitClicked,
           &Dialog::OnForgotPasswordPressed, &Dialog::OnLeaveClicked>();
}

void SignInAgainDialog::Display(std::string address, bool hasGuest) {
    auto parameters = std::make_shared<SignInAgainParams>();
    parameters->address = std::move(address);
    parameters->hasGuest = hasGuest;
    parameters->AssetName = "UI/Dialogs/SignInAgainDialog";
    parameters->IsSystemDialog = true; // show the dialog above the loading screen
    ServiceLocator::UI->ShowDialog(std::move(parameters));
}

void SignInAgainDialog::Show() {
    const auto& account = ParametersAs<SignInAgainParams>();
    BodyText->SetText(Loc::alize(game::System, "sign_in_again_body", {{"address", account.address}}));
    LeaveText->SetText(Loc::alize(account.hasGuest ? "account_back_to_guest" : "account_as_guest"));
    ErrorText->SetText("");
}

/// Opens ChangePasswordDialog if the player has followed the link in a password e-mail.
void SignInAgainDialog::OnFrame() {
    if (GameState::GoToResetPassword) WrapErrors(ChangePasswordDialog::DisplayFromLink());
}

platform::DetachedTask<void> SignInAgainDialog::Submit() {
    const ReentrancyGuard guard(isBusy);
    const std::string password(Trim(PasswordText->GetText()));
    if (!guard) co_return;
    if (password.empty()) co_return ErrorText->SetText(Loc::alize("login_password_missing"));
    const std::string address = ParametersAs<SignInAgainParams>().address;
    const AccountResult result =
        co_await WithLoadingScreen(ServiceLocator::UserAccountManager->LoginToUserAccount(address, password),
                                   Loc::alize("login_loading_title"), Loc::alize("login_loading_body"));
    if (result.Successful) co_return RestartGame();
    if (node) ErrorText->SetText(Loc::alize(result.IsUnanswered() ? "account_no_answer" : "login_unknown_error"));
}

platform::DetachedTask<void> SignInAgainDialog::SendPasswordLink() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const std::string address = ParametersAs<SignInAgainParams>().address;
    const AccountResult result = co_await WithLoadingScreen(
        ServiceLocator::UserAccountManager->SendEmailRecovery(address), Loc::alize("forget_password_loading_title"),
        Loc::alize("forget_password_loading_body"));
    if (node) ErrorText->SetText(Loc::alize(result.IsUnanswered() ? "account_no_answer" : "account_mail_sent_body"));
}

void SignInAgainDialog::OnLeaveClicked() {
    SignOut();
    RestartGame();
}

} // namespace client
