#include "social/account/AccountFormView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "social/account/ChangePasswordDialog.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

struct FormConfig {
    const char *addressMissing, *addressInvalid, *loadingTitle, *loadingBody;
    Task<AccountResult> (*send)(UserAccountManager&, std::string address, std::string password);
    /// Error code that has a message of its own, `knownErrorKey`. All other errors show `otherErrorsKey`.
    int knownError;
    const char *knownErrorKey, *otherErrorsKey;
};

const FormConfig& GetFormConfig(AccountForm form) {
    static const FormConfig configs[] = {
        {"login_email_missing", "login_email_invalid", "login_loading_title", "login_loading_body",
         [](auto& accounts, auto address, auto password) {
             return accounts.LoginToUserAccount(std::move(address), std::move(password));
         },
         UserAccountErrorCodes::UnknownEmail, "login_unknown_email", "login_unknown_error"},
        {"create_account_email_missing", "create_account_email_invalid", "creating_account_loading_title",
         "screen_name_loading_body",
         [](auto& accounts, auto address, auto password) {
             return accounts.AttachEmail(std::move(address), std::move(password));
         },
         UserAccountErrorCodes::DuplicateEmailError, "create_account_email_in_use",
         "create_account_email_unknown_error"},
        {"forget_password_email_missing", "forget_password_email_invalid", "forget_password_loading_title",
         "forget_password_loading_body",
         [](auto& accounts, auto address, auto) { return accounts.SendEmailRecovery(std::move(address)); }, 0, "", ""}};
    return configs[int(form)];
}

} // namespace

void AccountFormView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&AccountFormView::form, &AccountFormView::EmailText, &AccountFormView::ErrorText,
           &AccountFormView::OnSubmitClicked>();
    d.Optional<&AccountFormView::PasswordText, &AccountFormView::Form, &AccountFormView::EmailSentDialog,
               &AccountFormView::OnForgotPasswordPressed, &AccountFormView::HeaderText, &AccountFormView::BodyText,
               &AccountFormView::GuestButton, &AccountFormView::OnGuestClicked>();
}

void AccountFormView::OnShowing(bool) {
    ErrorText->SetText("");
    if (PasswordText) PasswordText->SetText("");
    SafeSetActive(Form, true);
    SafeSetActive(EmailSentDialog, false);
    const auto& accounts = ServiceLocator::UserAccountManager;
    SafeSetActive(GuestButton, accounts && accounts->HasGuest());
    const bool isSwitchingAccount = AccountCreationFlow::HasSignedIn();
    SafeSetText(HeaderText, Loc::alize(isSwitchingAccount ? "account_login_another_header" : "account_login_header"));
    const bool hasProgress = GameState::Player && game::HasProgressToKeep(*GameState::Player);
    SafeSetText(BodyText, Loc::alize(isSwitchingAccount ? "account_login_another"
                                     : hasProgress      ? "account_login_guest"
                                                        : "account_login_body"));
}

AccountCreationFlow& AccountFormView::CreationFlow() {
    return dynamic_cast<AccountCreationFlow&>(*Scene().GetScreenView(AccountCreationFlow::ScreenId));
}

DetachedTask<void> AccountFormView::ReturnToGuest() {
    const bool isSure = co_await ConfirmDialog::Display(
        ConfirmDisposition::Positive, Loc::alize("account_back_to_guest"), Loc::alize("account_back_to_guest_body"));
    if (isSure && ServiceLocator::UserAccountManager->SwitchToGuest())
        co_await AccountCreationFlow::UploadSaveAndRestart();
}

DetachedTask<void> AccountFormView::Submit() {
    const ReentrancyGuard guard(isBusy);
    const std::shared_ptr<UserAccountManager> accounts = ServiceLocator::UserAccountManager;
    if (!guard || !accounts) co_return;
    const FormConfig& config = GetFormConfig(form);
    const std::string address(Trim(EmailText->GetText()));
    const std::string password(PasswordText ? Trim(PasswordText->GetText()) : "");
    const char* errorKey = address.empty()                           ? config.addressMissing
                           : !IsValidEmail(address)                  ? config.addressInvalid
                           : form == AccountForm::CreateEmailAccount ? FindPasswordErrorKey(password)
                           : PasswordText && password.empty()        ? "login_password_missing"
                                                                     : nullptr;
    ErrorText->SetText(errorKey ? Loc::alize(errorKey) : "");
    if (errorKey) co_return;

    const AccountResult result = co_await WithLoadingScreen(
        config.send(*accounts, address, password), Loc::alize(config.loadingTitle), Loc::alize(config.loadingBody));
    if (form == AccountForm::Login && result.Successful)
        UserAccountManager::LogEmailAccountContinue(result.DidSwitchAccounts);
    if (result.Successful && result.DidSwitchAccounts) co_return co_await AccountCreationFlow::UploadSaveAndRestart();
    if (form == AccountForm::CreateEmailAccount && result.Successful)
        co_await Enqueue(game::CreateFinalizeAccountSetupCommand());
    if (!node) co_return;
    if (result.IsUnanswered()) {
        ErrorText->SetText(Loc::alize("account_no_answer"));
    } else if (form == AccountForm::ForgotPassword) {
        // Shows the same message for unknown addresses, so that the form does not reveal which accounts exist.
        SafeSetActive(Form, false);
        SafeSetActive(EmailSentDialog, true);
    } else if (!result.Successful) {
        ErrorText->SetText(
            Loc::alize(result.ErrorCode == config.knownError ? config.knownErrorKey : config.otherErrorsKey));
    } else {
        co_await CreationFlow().OnProfileComplete();
    }
}

} // namespace client
