#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Returns the text key of the error in a new password; null if the password is valid.
const char* FindPasswordErrorKey(std::string_view password);

/// Asks the player to enter a new password twice. Opens after the player has followed the link in a password e-mail.
class ChangePasswordDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the password was changed.
    static platform::Task<bool> Display(std::string token, std::string hash);
    /// Opens the dialog for the password link that is stored in `GameState`.
    static platform::Task<bool> DisplayFromLink();
    static void Describe(platform::Description& d);

private:
    void Show() override { ErrorText->SetText(""); }
    void OnSubmitClicked() { WrapErrors(Submit()); }
    platform::DetachedTask<void> Submit();

    platform::Ref<platform::TextField> PasswordText, PasswordTextConfirm;
    platform::Ref<platform::Text> ErrorText;
    bool isBusy = false;
};

} // namespace client
