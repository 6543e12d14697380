#include "lobby/settings/DeleteAccountDialog.h"

#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "services/identity/UserAccountManager.h"
#include "state/Purchases.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

void DeleteAccountDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&DeleteAccountDialog::InputText, &DeleteAccountDialog::PasswordText, &DeleteAccountDialog::ErrorText,
           &DeleteAccountDialog::deleteAccountButton, &DeleteAccountDialog::OnDeleteAccountClicked>();
}

platform::Task<void> DeleteAccountDialog::BeginDeleteAccount() {
    const auto text = [](const char* part) { return Loc::alize(fmt::format("confirm_delete_account_{}", part)); };
    const std::string body = text("body") + (game::IsSubscriptionActive() ? " " + text("subscription") : "");
    if (!co_await ConfirmDialog::Display(ConfirmDisposition::Warning, text("header"), body, text("confirm"),
                                         text("cancel")))
        co_return;
    Display();
}

void DeleteAccountDialog::Display() {
    auto parameters = std::make_shared<BaseDialogParams>();
    parameters->AssetName = "UI/Dialogs/DeleteAccountDialog";
    parameters->IsSystemDialog = true;
    ShowDialog(std::move(parameters));
}

void DeleteAccountDialog::Show() {
    using enum UserAccountCredentialType;
    const auto& accounts = ServiceLocator::UserAccountManager;
    PasswordText->node->SetActive(accounts && accounts->ActiveAccount() &&
                                  accounts->ActiveAccount()->GetFirstCredential(EmailCredentials));
    ErrorText->SetText("");
}

bool DeleteAccountDialog::DoesDeleteStringMatch(const std::string& text) {
    const std::string typed = ToUpper(text);
    for (const std::string& word :
         {Loc::alize(game::Embedded, "deleteaccountdialog_deletebuttontext"), std::string("delete"),
          std::string("supprimer"), std::string("löschen"), std::string("loschen")})
        if (ToUpper(word) == typed) return true;
    return false;
}

void DeleteAccountDialog::OnFrame() { deleteAccountButton->interactable = DoesDeleteStringMatch(InputText->GetText()); }

platform::DetachedTask<void> DeleteAccountDialog::Delete() {
    if (!DoesDeleteStringMatch(InputText->GetText())) co_return;
    const platform::Ref<DeleteAccountDialog> self(this);
    ErrorText->SetText("");
    const std::string password(Trim(PasswordText->GetText()));
    const AccountResult result =
        co_await WithLoadingScreen(ServiceLocator::UserAccountManager->DeleteUserAccount(password),
                                   Loc::alize(game::Embedded, "deleteaccountdialog_loading"));
    // AccountDeleted means that an earlier request has succeeded, but its answer was lost.
    if (result.Successful || result.ErrorCode == UserAccountErrorCodes::AccountDeleted) {
        if (self) self->Close();
        RestartGame();
        co_return;
    }
    if (result.IsUnanswered() || result.ErrorCode == ServiceError::ResponseParseError)
        co_await AlertDialog::DisplayFailure(Loc::alize("delete_account_failed_header"),
                                             Loc::alize("delete_account_failed_body"), {}, true);
    // After too many wrong passwords, the service refuses all passwords for a minute. The error code then differs from
    // that of a wrong password.
    else if (self)
        self->ErrorText->SetText(Loc::alize(result.ErrorCode == UserAccountErrorCodes::AccountNotFound
                                                ? "delete_account_wrong_password"
                                                : "delete_account_refused"));
}

} // namespace client
