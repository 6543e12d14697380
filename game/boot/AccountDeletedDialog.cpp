#include "game/boot/AccountDeletedDialog.h"

#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "game/boot/LocalIdentity.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "services/identity/UserAccountManager.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

void AccountDeletedDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&AccountDeletedDialog::HeaderText, &AccountDeletedDialog::BodyText, &AccountDeletedDialog::ButtonText,
           &AccountDeletedDialog::OnStartOverClicked>();
}

void AccountDeletedDialog::Display() {
    // Cancels the scheduled notifications, which were for the deleted account.
    platform::Devices::Get().messages.CancelAll();
    auto parameters = std::make_shared<BaseDialogParams>();
    parameters->AssetName = "UI/Dialogs/AccountDeletedDialog";
    parameters->IsSystemDialog = true;
    ServiceLocator::UI->ShowDialog(std::move(parameters));
}

void AccountDeletedDialog::Show() {
    HeaderText->SetText(Loc::alize(game::System, "account_deleted_header"));
    BodyText->SetText(Loc::alize(game::System, "account_deleted_body"));
    const auto& accounts = ServiceLocator::UserAccountManager;
    ButtonText->SetText(accounts && accounts->HasGuest() ? Loc::alize("account_back_to_guest")
                                                         : Loc::alize(game::System, "account_deleted_button"));
}

void AccountDeletedDialog::OnStartOverClicked() {
    platform::Devices::Get().store.preferences.DeleteAll();
    DeleteGameOfAccount();
    SignOut();
    RestartGame();
}

} // namespace client
