#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Deletes the player's account for good, once he has typed the word that means it, and his password if he has one.
class DeleteAccountDialog : public BaseDialog {
public:
    /// Asks whether he is sure, before that.
    static platform::Task<void> BeginDeleteAccount();
    static void Ask();
    static void Describe(platform::Description& d);
    /// "Delete", in his language or in one of a few others.
    static bool DoesDeleteStringMatch(const std::string& text);

private:
    void Show() override;
    void OnFrame() override;
    void OnDeleteAccountClicked() { WrapErrors(Delete()); }
    /// The game starts anew afterwards, without the account.
    platform::Errand<void> Delete();

    platform::Ref<platform::TextField> InputText, PasswordText;
    platform::Ref<platform::Text> ErrorText;
    platform::Ref<platform::Button> deleteAccountButton;
};

} // namespace client
