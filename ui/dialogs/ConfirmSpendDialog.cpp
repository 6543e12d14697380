#include "ui/dialogs/ConfirmSpendDialog.h"

#include "app/util/Culture.h"
#include "ui/Colors.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ConfirmSpendDialogParameters : AnswerDialogParams<ConfirmSpendResult> {
    std::string Header, Body, CancelText;
    ConfirmSpendResult price;
};
} // namespace

void ConfirmSpendDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ConfirmSpendDialog::HeaderText, &ConfirmSpendDialog::BodyText, &ConfirmSpendDialog::OKButtonText,
           &ConfirmSpendDialog::CancelButtonText, &ConfirmSpendDialog::OnConfirmClicked,
           &ConfirmSpendDialog::OnCancelClicked, &ConfirmSpendDialog::PriceGround>();
}

platform::Task<ConfirmSpendResult> ConfirmSpendDialog::Display(std::string header, std::string body, int cost,
                                                               bool canAfford, std::string cancelText) {
    auto parameters = std::make_shared<ConfirmSpendDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmSpendDialog";
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->CancelText = std::move(cancelText);
    parameters->price = {cost, canAfford, false};
    return ShowForAnswer(std::move(parameters));
}

void ConfirmSpendDialog::Show() {
    const auto& parameters = ParametersAs<ConfirmSpendDialogParameters>();
    answer = parameters.price;
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(parameters.Body);
    OKButtonText->SetText(FormatNumber(answer.Cost));
    if (!answer.CanAfford) PriceGround->SetColour(platform::white);
    OKButtonText->SetColour(answer.CanAfford ? Colors::SpendTextButtonColor : Colors::SpendTextButtonColorInvalid);
    CancelButtonText->SetText(parameters.CancelText.empty() ? Loc::alize(game::Embedded, "buttontext_cancel")
                                                            : parameters.CancelText);
}

void ConfirmSpendDialog::OnConfirmClicked() {
    answer.UserConfirmed = true;
    Close();
}

} // namespace client
