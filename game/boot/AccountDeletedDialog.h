#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Tells that the account of this device is gone. It stays until the player begins anew.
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
