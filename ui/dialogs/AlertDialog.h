#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Of the robot when something went wrong, or is about to be lost.
constexpr const char* SorryFace = "Art/Avatars/RobotSorry";

/// One message, one button.
class AlertDialog : public AnswerDialog<bool> {
public:
    /// Whether the button was pressed. An empty button text reads "OK".
    static platform::Task<bool> Display(std::string header, std::string body, std::string buttonText = {},
                                        bool systemLayer = false);
    /// The same when something went wrong: the robot is sorry.
    static platform::Task<bool> DisplayFailure(std::string header, std::string body, std::string buttonText = {},
                                               bool systemLayer = false);
    /// For a feature that is still to come.
    static platform::Task<bool> ComingSoon(const std::string& featureName);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }

    platform::Ref<platform::Text> HeaderText, BodyText, ButtonText;
    platform::Ref<platform::Image> face;
};

} // namespace client
