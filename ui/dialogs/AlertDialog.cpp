#include "ui/dialogs/AlertDialog.h"

#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct Params : AnswerDialogParams<bool> {
    std::string Header, Body, ButtonText;
    bool IsAboutFailure = false;
};

platform::Task<bool> DisplayAlert(std::string header, std::string body, std::string buttonText, bool systemLayer,
                                  bool isAboutFailure) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/AlertDialog";
    parameters->IsSystemDialog = systemLayer;
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->ButtonText = std::move(buttonText);
    parameters->IsAboutFailure = isAboutFailure;
    return ShowForAnswer(std::move(parameters));
}
} // namespace

void AlertDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AlertDialog::HeaderText, &AlertDialog::BodyText, &AlertDialog::ButtonText, &AlertDialog::face,
           &AlertDialog::OnOkClicked>();
}

platform::Task<bool> AlertDialog::Display(std::string header, std::string body, std::string buttonText,
                                          bool systemLayer) {
    return DisplayAlert(std::move(header), std::move(body), std::move(buttonText), systemLayer, false);
}

platform::Task<bool> AlertDialog::DisplayFailure(std::string header, std::string body, std::string buttonText,
                                                 bool systemLayer) {
    return DisplayAlert(std::move(header), std::move(body), std::move(buttonText), systemLayer, true);
}

platform::Task<bool> AlertDialog::ComingSoon(const std::string& featureName) {
    return Display(Loc::alize(game::General, "coming_soon_header"),
                   Loc::alize(game::General, "coming_soon_body", {{"featureName", featureName}}));
}

void AlertDialog::Show() {
    const auto& parameters = ParametersAs<Params>();
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(parameters.Body);
    if (parameters.IsAboutFailure) SetSprite(*face, SorryFace);
    ButtonText->SetText(parameters.ButtonText.empty() ? Loc::alize(game::Embedded, "buttontext_ok")
                                                      : parameters.ButtonText);
}

} // namespace client
