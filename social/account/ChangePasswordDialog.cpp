#include "social/account/ChangePasswordDialog.h"

#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "app/util/Unicode.h"
#include "platform/core/ReentrancyGuard.h"
#include "protocol/Limits.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

namespace {
struct ChangePasswordParams : AnswerDialogParams<bool> {
    std::string token, hash;
};
} // namespace

platform::Task<bool> ChangePasswordDialog::Display(std::string token, std::string hash) {
    auto parameters = std::make_shared<ChangePasswordParams>();
    parameters->AssetName = "UI/Dialogs/ChangePasswordDialog";
    parameters->IsSystemDialog = true; // may cover any screen, since a link in a mail opens this dialog at any time
    parameters->token = std::move(token);
    parameters->hash = std::move(hash);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> ChangePasswordDialog::DisplayFromLink() {
    GameState::GoToResetPassword = false;
    // The player may open a link again while the dialog of the last one is still open.
    if (auto* previous = ServiceLocator::UI->FindDialog<ChangePasswordDialog>()) previous->Close();
    return Display(std::exchange(GameState::ResetPasswordToken, {}), std::exchange(GameState::ResetPasswordHash, {}));
}

void ChangePasswordDialog::Describe(platform::Description& d) {
    using Dialog = ChangePasswordDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::PasswordText, &Dialog::PasswordTextConfirm, &Dialog::ErrorText, &Dialog::OnSubmitClicked>();
}

const char* FindPasswordErrorKey(std::string_view password) {
    if (password.empty()) return "password_set_missing";
    if (int(ToUtf16(password).size()) < game::Limits::MinPasswordLength) return "password_set_length_too_short";
    return password.contains(game::Limits::ForbiddenPasswordWord) ? "password_set_invalid_word" : nullptr;
}

platform::DetachedTask<void> ChangePasswordDialog::Submit() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const std::string password(Trim(PasswordText->GetText()));
    const char* errorKey = FindPasswordErrorKey(password);
    if (!errorKey && password != Trim(PasswordTextConfirm->GetText())) errorKey = "password_set_confirm_mismatch";
    ErrorText->SetText(errorKey ? Loc::alize(errorKey) : "");
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (errorKey || !accounts) co_return;
    const auto& parameters = ParametersAs<ChangePasswordParams>();
    const bool hasProgressToKeep = GameState::Player && game::HasProgressToKeep(*GameState::Player);
    const AccountResult result = co_await WithLoadingScreen(
        accounts->ChangePasswordWithToken(parameters.token, parameters.hash, password, hasProgressToKeep),
        Loc::alize("set_password_loading_title"), Loc::alize("set_password_loading_body"));
    if (!result.Successful && result.ErrorCode != UserAccountErrorCodes::GuestSaveNotMoved) {
        const char* failureKey = result.ErrorCode == UserAccountErrorCodes::PasswordLinkExpired
                                     ? "password_set_link_over"
                                 // Without an answer, the password may or may not have been changed.
                                 : result.IsUnanswered() ? "account_no_answer"
                                                         : "password_set_unknown_failure";
        if (node) ErrorText->SetText(Loc::alize(failureKey));
        co_return;
    }
    if (node) CloseWith(true);
    co_await AlertDialog::Display(Loc::alize("password_updated_title"), Loc::alize("password_updated_body"), {}, true);
    const bool isCurrentAccount = result.Successful && result.UpdatedUserAccount &&
                                  result.UpdatedUserAccount->UserAccountId == accounts->ActiveAccount()->UserAccountId;
    if (!isCurrentAccount) co_return; // the password belongs to another account, so the current player stays signed in
    if (GameState::LoadComplete && !result.DidSwitchAccounts)
        co_await Enqueue(game::CreateFinalizeAccountSetupCommand());
    RestartGame(); // the new password has revoked the access tokens, so all services must sign in again
}

} // namespace client
