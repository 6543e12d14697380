#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

enum class ConfirmDisposition { Unknown = 0, Neutral = 1, Positive = 2, Warning = 3 };

/// A question with two buttons. Returns true for the OK button, false for the other one or if the dialog is closed.
class ConfirmDialog : public AnswerDialog<bool> {
public:
    /// The default button texts are "OK" and "Cancel". The OK button is red in a warning, otherwise green.
    static platform::Task<bool> Display(ConfirmDisposition disposition, std::string header, std::string body,
                                        std::string confirmText = {}, std::string cancelText = {},
                                        bool systemLayer = false);
    /// Asks for confirmation under the heading "Are you sure?".
    static platform::Task<bool> DisplayWarning(std::string body);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnConfirmClicked() { CloseWith(true); }
    void OnCancelClicked() { CloseWith(false); }

    platform::Ref<platform::Text> HeaderText, BodyText, OKButtonText, RedOKButtonText, CancelButtonText;
    platform::Ref<platform::Image> face;
    platform::Ref<platform::Node> GreenButton, RedButton;
};

} // namespace client
