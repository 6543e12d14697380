#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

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
