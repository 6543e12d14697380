#include "ui/dialogs/ConfirmDialog.h"

#include "ui/dialogs/AlertDialog.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ConfirmDialogParameters : AnswerDialogParams<bool> {
    std::string Header, Body, ConfirmText, CancelText;
    ConfirmDisposition Disposition = ConfirmDisposition::Unknown;
};
} // namespace

void ConfirmDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ConfirmDialog::HeaderText, &ConfirmDialog::BodyText, &ConfirmDialog::OKButtonText,
           &ConfirmDialog::RedOKButtonText, &ConfirmDialog::CancelButtonText, &ConfirmDialog::GreenButton,
           &ConfirmDialog::RedButton, &ConfirmDialog::face, &ConfirmDialog::OnConfirmClicked,
           &ConfirmDialog::OnCancelClicked>();
}

platform::Task<bool> ConfirmDialog::Display(ConfirmDisposition disposition, std::string header, std::string body,
                                            std::string confirmText, std::string cancelText, bool systemLayer) {
    auto parameters = std::make_shared<ConfirmDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmDialog";
    parameters->IsSystemDialog = systemLayer;
    parameters->Disposition = disposition;
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->ConfirmText = std::move(confirmText);
    parameters->CancelText = std::move(cancelText);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> ConfirmDialog::DisplayWarning(std::string body) {
    return Display(ConfirmDisposition::Warning, Loc::alize(game::Embedded, "are_you_sure"), std::move(body));
}

void ConfirmDialog::Show() {
    const auto& parameters = ParametersAs<ConfirmDialogParameters>();
    const auto orDefault = [](const std::string& text, std::string_view key) {
        return text.empty() ? Loc::alize(game::Embedded, key) : text;
    };
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(parameters.Body);
    const std::string confirm = orDefault(parameters.ConfirmText, "buttontext_ok");
    for (const auto& label : {OKButtonText, RedOKButtonText}) label->SetText(confirm);
    CancelButtonText->SetText(orDefault(parameters.CancelText, "buttontext_cancel"));
    const bool isWarning = parameters.Disposition == ConfirmDisposition::Warning;
    if (isWarning) SetSprite(*face, SorryFace);
    GreenButton->SetActive(!isWarning);
    RedButton->SetActive(isWarning);
}

} // namespace client
