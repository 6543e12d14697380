#include "economy/offers/OutOfResources.h"

#include "state/FeatureHooks.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Icons.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

namespace {

struct OutOfResourcesParams : AnswerDialogParams<OutOfResourcesDialogResult> {
    game::ResourceConversionOffer Offer;
    std::string Title, Body;
};

game::FeatureHooks::Shopping OpenShop() { return game::FeatureHooks::OpenShop(game::ShoppingContext::OOR); }

} // namespace

platform::Task<bool> OutOfPremiumDialog::Display() {
    const bool wantsMore = co_await AlertDialog::Display(Loc::alize(game::General, "oor_header_gems"),
                                                         Loc::alize(game::General, "oor_body_gems"),
                                                         Loc::alize(game::General, "oor_button"), true);
    if (wantsMore) WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::PremiumCurrency));
    co_return wantsMore;
}

void OutOfResourcesDialog::Describe(platform::Description& d) {
    using Dialog = OutOfResourcesDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::icon, &Dialog::balance, &Dialog::cost, &Dialog::TitleText, &Dialog::BodyText,
           &Dialog::OnPurchaseClicked, &Dialog::OnShopClicked>();
}

platform::Task<OutOfResourcesDialogResult> OutOfResourcesDialog::Display(game::ResourceConversionOffer offer,
                                                                         std::string title, std::string body) {
    auto parameters = std::make_shared<OutOfResourcesParams>();
    parameters->AssetName = "UI/Dialogs/OutOfResourcesDialog";
    parameters->Offer = std::move(offer);
    parameters->Title = std::move(title);
    parameters->Body = std::move(body);
    return ShowForAnswer(std::move(parameters));
}

void OutOfResourcesDialog::Show() {
    const auto& parameters = ParametersAs<OutOfResourcesParams>();
    TitleText->SetText(parameters.Title);
    BodyText->SetText(parameters.Body);
    SetIcon(icon, parameters.Offer.CurrencyDesiredEtid);
    balance->Init(parameters.Offer.CurrencyToPayEtid);
    cost->SetCurrency(parameters.Offer.CurrencyToPayEtid, parameters.Offer.CurrencyToPayAmount);
}

void OutOfResourcesDialog::OnShopClicked() { WrapErrors(OpenShop()); }

platform::DetachedTask<void> OutOfResourcesDialog::Purchase() {
    const auto& offer = ParametersAs<OutOfResourcesParams>().Offer;
    PaidOffer purchase = OfferResource(offer.CurrencyDesiredEtid, offer.CurrencyDesiredAmount, "OutOfResourcesDialog",
                                       offer.CurrencyToPayEtid);
    purchase.OpenShop = &OpenShop;
    const bool isPaid = bool(co_await Pay(std::move(purchase)));
    if (isPaid && node) CloseWith(OutOfResourcesDialogResult::Accepted);
}

} // namespace client
