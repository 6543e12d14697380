#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Tells the player that the account on this device was deleted. The player can start a new game. If a guest has played
/// here before the sign-in, the player can also return to the guest's game.
class AccountDeletedDialog : public BaseDialog {
public:
    static void Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Close() override {}
    void OnStartOverClicked();

    platform::Ref<platform::Text> HeaderText, BodyText, ButtonText;
};

} // namespace client
