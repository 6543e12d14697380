#include "ui/dialogs/AlertDialog.h"

#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct AlertDialogParams : AnswerDialogParams<bool> {
    std::string Header, Body, ButtonText;
};

/// By what they all say first.
bool IsAboutFailure(const std::string& header) {
    constexpr std::pair<game::LocalizationSheet, const char*> failures[] = {
        {game::Embedded, "oops"},
        {game::General, "alert_generic_error_header"},
        {game::General, "create_match_error_generic_header"},
        {game::General, "ad_failed_title"}};
    return std::ranges::any_of(failures,
                               [&](const auto& text) { return header == Loc::alize(text.first, text.second); });
}
} // namespace

void AlertDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AlertDialog::HeaderText, &AlertDialog::BodyText, &AlertDialog::ButtonText, &AlertDialog::face,
           &AlertDialog::OnOkClicked>();
}

platform::Task<bool> AlertDialog::Display(std::string header, std::string body, std::string buttonText,
                                          bool systemLayer) {
    auto parameters = std::make_shared<AlertDialogParams>();
    parameters->AssetName = "UI/Dialogs/AlertDialog";
    parameters->IsSystemDialog = systemLayer;
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->ButtonText = std::move(buttonText);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> AlertDialog::ComingSoon(const std::string& featureName) {
    return Display(Loc::alize(game::General, "coming_soon_header"),
                   Loc::alize(game::General, "coming_soon_body", {{"featureName", featureName}}));
}

void AlertDialog::Show() {
    const auto& parameters = ParametersAs<AlertDialogParams>();
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(parameters.Body);
    if (IsAboutFailure(parameters.Header)) SetSprite(*face, SorryFace);
    ButtonText->SetText(parameters.ButtonText.empty() ? Loc::alize(game::Embedded, "buttontext_ok")
                                                      : parameters.ButtonText);
}

} // namespace client
