#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// For who has followed the link in the mail: his new password, typed twice. Nothing changes before he sends it.
class ChangePasswordDialog : public AnswerDialog<bool> {
public:
    /// Whether he has a new one.
    static platform::Task<bool> Display(std::string token, std::string hash);
    static void Describe(platform::Description& d);
    /// The key of what speaks against a password; none for a good one.
    static const char* FaultOf(std::string_view password, std::string_view confirmation);

private:
    void Show() override { ErrorText->SetText(""); }
    void OnSubmitClicked() { WrapErrors(Submit()); }
    platform::Errand<void> Submit();

    platform::Ref<platform::TextField> PasswordText, PasswordTextConfirm;
    platform::Ref<platform::Text> ErrorText;
    bool isBusy = false;
};

} // namespace client
