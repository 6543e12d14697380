#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Tells the player that the account of this device was deleted. The player can only start over, or return to the
/// guest's game if there was one.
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
