#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// The picture of a sorry robot, for errors and warnings.
constexpr const char* SorryFace = "Art/Avatars/RobotSorry";

/// A dialog with a message and one button.
class AlertDialog : public AnswerDialog<bool> {
public:
    /// Shows the message and waits until the dialog is closed. Returns whether the button was pressed. The default
    /// button text is "OK".
    static platform::Task<bool> Display(std::string header, std::string body, std::string buttonText = {},
                                        bool systemLayer = false);
    /// Like Display, for errors: shows a sorry robot instead of the usual one.
    static platform::Task<bool> DisplayFailure(std::string header, std::string body, std::string buttonText = {},
                                               bool systemLayer = false);
    /// Tells the player that a feature is not available yet.
    static platform::Task<bool> ComingSoon(const std::string& featureName);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }

    platform::Ref<platform::Text> HeaderText, BodyText, ButtonText;
    platform::Ref<platform::Image> face;
};

} // namespace client
