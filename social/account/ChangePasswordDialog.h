#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// The key of what speaks against a password that somebody chooses; none for a good one.
const char* FaultOfNewPassword(std::string_view password);

/// For who has followed the link in the mail: his new password, typed twice. Nothing changes before he sends it.
class ChangePasswordDialog : public AnswerDialog<bool> {
public:
    /// Whether he has a new one.
    static platform::Task<bool> Display(std::string token, std::string hash);
    /// The one that waits in `GameState`.
    static platform::Task<bool> FollowLink();
    static void Describe(platform::Description& d);

private:
    void Show() override { ErrorText->SetText(""); }
    void OnSubmitClicked() { WrapErrors(Submit()); }
    platform::Errand<void> Submit();

    platform::Ref<platform::TextField> PasswordText, PasswordTextConfirm;
    platform::Ref<platform::Text> ErrorText;
    bool isBusy = false;
};

} // namespace client
