#include "ui/dialogs/ConfirmSpendDialog.h"

#include "content/KnownETs.h"
#include "state/ET.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ConfirmSpendDialogParameters : AnswerDialogParams<ConfirmSpendResult> {
    std::string Header, Body, PayText, CancelText;
    ConfirmSpendResult price;
    int currency = game::KnownETs::Coins;
    int recordId = 0;
};
} // namespace

void ConfirmSpendDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ConfirmSpendDialog::HeaderText, &ConfirmSpendDialog::BodyText, &ConfirmSpendDialog::ConfirmButtonText,
           &ConfirmSpendDialog::price, &ConfirmSpendDialog::CancelButtonText, &ConfirmSpendDialog::picture,
           &ConfirmSpendDialog::OnConfirmClicked, &ConfirmSpendDialog::OnCancelClicked>();
}

platform::Task<ConfirmSpendResult> ConfirmSpendDialog::Display(std::string header, std::string body, int cost,
                                                               bool canAfford, std::string cancelText, int recordId,
                                                               std::string payText) {
    auto parameters = std::make_shared<ConfirmSpendDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmSpendDialog";
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->PayText = std::move(payText);
    parameters->CancelText = std::move(cancelText);
    parameters->price = {cost, canAfford, false};
    parameters->recordId = recordId;
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> ConfirmSpendDialog::ConfirmCosmeticPurchase(ResourcePrice price, int cosmeticEtid) {
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(cosmeticEtid);
    if (price.Amount < 1 || !cosmetic || !CanPay(price)) co_return true;
    auto parameters = std::make_shared<ConfirmSpendDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmSpendDialog";
    parameters->IsSystemDialog = true; // shows the question above the shop
    parameters->Header = Loc::alize(cosmetic->display_name());
    parameters->Body = Loc::alize(game::General, cosmetic->type() == game::CosmeticType_Tile ? "confirm_spend_letters"
                                                                                             : "confirm_spend_body");
    parameters->PayText = Loc::alize("buy_button_text");
    parameters->price = {price.Amount, true, false};
    parameters->currency = price.Etid;
    parameters->recordId = cosmeticEtid;
    const ConfirmSpendResult answer = co_await ShowForAnswer(std::move(parameters));
    co_return answer.UserConfirmed;
}

void ConfirmSpendDialog::Show() {
    const auto& parameters = ParametersAs<ConfirmSpendDialogParameters>();
    answer = parameters.price;
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(parameters.Body);
    ConfirmButtonText->SetText(parameters.PayText.empty() ? Loc::alize("pick_prize_go_on") : parameters.PayText);
    price->SetCurrency(parameters.currency, answer.Cost);
    price->ShowAsUnaffordable(!answer.CanAfford);
    if (parameters.recordId) SetIcon(picture, parameters.recordId);
    CancelButtonText->SetText(parameters.CancelText.empty() ? Loc::alize(game::Embedded, "buttontext_cancel")
                                                            : parameters.CancelText);
}

void ConfirmSpendDialog::OnConfirmClicked() {
    answer.UserConfirmed = true;
    Close();
}

} // namespace client
