#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

class DeleteAccountDialog : public BaseDialog {
public:
    /// Asks for confirmation. Opens the dialog if the player confirms.
    static platform::Task<void> BeginDeleteAccount();
    static void Display();
    static void Describe(platform::Description& d);
    /// Whether the text is the confirmation word. Accepts "delete" in the player's language and in a few others.
    static bool DoesDeleteStringMatch(const std::string& text);

private:
    void Show() override;
    void OnFrame() override;
    void OnDeleteAccountClicked() { WrapErrors(Delete()); }
    /// Deletes the account, then restarts the game without it.
    platform::DetachedTask<void> Delete();

    platform::Ref<platform::TextField> InputText, PasswordText;
    platform::Ref<platform::Text> ErrorText;
    platform::Ref<platform::Button> deleteAccountButton;
};

} // namespace client
