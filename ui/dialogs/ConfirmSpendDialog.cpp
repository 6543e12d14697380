#include "ui/dialogs/ConfirmSpendDialog.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "state/ET.h"
#include "state/Resources.h"
#include "ui/Colors.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ConfirmSpendDialogParameters : AnswerDialogParams<ConfirmSpendResult> {
    std::string Header, Body, PayText, CancelText;
    ConfirmSpendResult price;
    int currency = game::KnownETs::Coins;
    int thing = 0;
};

std::string DescribeLack(int cost, int currency) {
    const int has = GameState::Player ? game::GetResourceValue(*GameState::Player, currency, GameTime::Now()) : 0;
    return Loc::alize("confirm_spend_too_dear", {{"have", FormatNumber(has)}, {"price", FormatNumber(cost)}});
}
} // namespace

void ConfirmSpendDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ConfirmSpendDialog::HeaderText, &ConfirmSpendDialog::BodyText, &ConfirmSpendDialog::OKButtonText,
           &ConfirmSpendDialog::CancelButtonText, &ConfirmSpendDialog::OnConfirmClicked,
           &ConfirmSpendDialog::OnCancelClicked, &ConfirmSpendDialog::PriceGround, &ConfirmSpendDialog::verb,
           &ConfirmSpendDialog::currency, &ConfirmSpendDialog::picture>();
}

platform::Task<ConfirmSpendResult> ConfirmSpendDialog::Display(std::string header, std::string body, int cost,
                                                               bool canAfford, std::string cancelText, int thing,
                                                               std::string payText) {
    auto parameters = std::make_shared<ConfirmSpendDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmSpendDialog";
    parameters->Header = std::move(header);
    parameters->Body = std::move(body);
    parameters->PayText = std::move(payText);
    parameters->CancelText = std::move(cancelText);
    parameters->price = {cost, canAfford, false};
    parameters->thing = thing;
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> ConfirmSpendDialog::Ask(ResourcePrice price, int cosmeticEtid) {
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(cosmeticEtid);
    if (price.Amount < 1 || !cosmetic || !CanPay(price)) co_return true;
    auto parameters = std::make_shared<ConfirmSpendDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ConfirmSpendDialog";
    parameters->IsSystemDialog = true; // the shop may lie below
    parameters->Header = Loc::alize(cosmetic->display_name());
    parameters->Body = Loc::alize(game::General, cosmetic->type() == game::CosmeticType_Tile ? "confirm_spend_letters"
                                                                                             : "confirm_spend_body");
    parameters->PayText = Loc::alize("buy_button_text");
    parameters->price = {price.Amount, true, false};
    parameters->currency = price.Etid;
    parameters->thing = cosmeticEtid;
    const ConfirmSpendResult answer = co_await ShowForAnswer(std::move(parameters));
    co_return answer.UserConfirmed;
}

void ConfirmSpendDialog::Show() {
    const auto& parameters = ParametersAs<ConfirmSpendDialogParameters>();
    answer = parameters.price;
    HeaderText->SetText(parameters.Header);
    BodyText->SetText(answer.CanAfford ? parameters.Body : DescribeLack(answer.Cost, parameters.currency));
    verb->SetText(!answer.CanAfford            ? Loc::alize("confirm_spend_shop")
                  : parameters.PayText.empty() ? Loc::alize("pick_prize_go_on")
                                               : parameters.PayText);
    OKButtonText->SetText(FormatNumber(answer.Cost));
    SetIcon({*currency->node}, parameters.currency);
    if (parameters.thing) SetIcon(picture, parameters.thing);
    PriceGround->node->SetActive(answer.CanAfford); // else it would read as the price of the shop
    CancelButtonText->SetText(parameters.CancelText.empty() ? Loc::alize(game::Embedded, "buttontext_cancel")
                                                            : parameters.CancelText);
}

void ConfirmSpendDialog::OnConfirmClicked() {
    answer.UserConfirmed = true;
    Close();
}

} // namespace client
