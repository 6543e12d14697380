#include "economy/subscriptions/SubscriptionSignupDialog.h"

#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/net/ServiceAccess.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/Purchases.h"
#include "state/SubscriberRewards.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;

namespace {

struct Params : AnswerDialogParams<bool> {
    SubscriptionLook Look = SubscriptionLooks::Multi;
    std::vector<int> Products;
    std::string BannerText;
};

std::string PriceOf(int productEtid) {
    const auto& store = ServiceLocator::IapManager;
    return store ? store->PriceText(productEtid) : "";
}

} // namespace

std::string SubscriptionDialogUtils::GetDurationLabel(int productEtid) {
    const auto* product = ET::Find<game::IAPComponent>(productEtid);
    const int days = product ? product->subscription_duration_days() : 0;
    const char* key = days >= 365 ? "sub_year" : days == 30 ? "sub_month" : days == 7 ? "sub_week" : nullptr;
    return key ? Loc::alize(game::IAPLocalizationSheet, key) : "";
}

std::string SubscriptionDialogUtils::GetPromoText(int productEtid) {
    return fmt::format("{}/{}", PriceOf(productEtid), GetDurationLabel(productEtid));
}

std::string SubscriptionDialogUtils::GetDisclaimerText(int productEtid) {
    std::string text = Loc::alize(game::Shop, "subscribe_renewal",
                                  {{"price", PriceOf(productEtid)}, {"period", GetDurationLabel(productEtid)}});
    if (const std::string site = SiteOfService(); !site.empty())
        text += " " + Loc::alize(game::Shop, "subscribe_accept", {{"website", site}});
    return text;
}

void SubscriptionOption::Describe(platform::Description& d) {
    using Option = SubscriptionOption;
    d.Bind<&Option::selected, &Option::price, &Option::OnClicked>();
}

void SubscriptionOption::Render(int etid) {
    productEtid = etid;
    price->Show(etid, "/" + SubscriptionDialogUtils::GetDurationLabel(etid));
}

void SubscriptionOption::Punch() { PunchScale(*node, {.1f, .1f, 0}, Seconds(.35), {.vibrations = 1}); }

void SubscriptionOption::OnClicked() {
    if (auto* dialog = node->GetUpwards<SubscriptionSignupDialog>()) dialog->OnOptionClicked(*this, productEtid);
}

void SubscriptionSignupDialog::Describe(platform::Description& d) {
    using Dialog = SubscriptionSignupDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::DisclaimerText, &Dialog::OnSubscribeClicked>();
    d.Optional<&Dialog::options, &Dialog::BundleItems, &Dialog::DisclaimerSection, &Dialog::banner,
               &Dialog::BannerTextLabel, &Dialog::RewardsNameText, &Dialog::RewardsTimingText,
               &Dialog::PromotionDurationTextLabel>();
}

platform::Task<bool> SubscriptionSignupDialog::Display(SubscriptionLook look, std::vector<int> productEtids,
                                                       std::string bannerText) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = look.Layout;
    parameters->IsSystemDialog = look.IsSystemDialog;
    parameters->Look = look;
    parameters->Products = std::move(productEtids);
    parameters->BannerText = std::move(bannerText);
    return ShowForAnswer(std::move(parameters));
}

std::string SubscriptionSignupDialog::GetTraceName() const {
    const auto& parameters = ParametersAs<Params>();
    std::vector<std::string> names;
    for (const int etid : parameters.Products) names.push_back(ET::GetName(etid));
    return fmt::format("{} {}", parameters.Look.Name, fmt::join(names, ","));
}

void SubscriptionSignupDialog::Show() {
    const auto& parameters = ParametersAs<Params>();
    const auto& products = parameters.Products;
    Trace::Log("Offered Subscription " + GetTraceName());
    for (std::size_t i = 0; i < options.size(); ++i) {
        options[i]->node->SetActive(i < products.size());
        if (i < products.size()) options[i]->Render(products[i]);
    }
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(BundleItems,
                                                            game::GetSubscriptionOfferedGrants(*GameState::Player));
    const bool isDaily = game::GetSubscriberRewardGrantFrequencySecondsOffered(*GameState::Player) == 86400;
    SafeSetText(RewardsNameText, game::Embedded, isDaily ? "daily_care_package" : "weekly_care_package");
    SafeSetText(RewardsTimingText, game::Embedded, isDaily ? "granted_daily" : "granted_weekly");
    SafeSetActive(banner, !parameters.BannerText.empty());
    SafeSetText(BannerTextLabel, parameters.BannerText);
    SafeSetAlpha(DisclaimerSection, 0);
    if (DisclaimerSection) FadeTo(*DisclaimerSection, 1, {.length = Seconds(.5), .delay = Seconds(.5)});
    if (!products.empty()) Select(products[0]);
    OnLatePurchase(*this, [this](int) {
        if (game::IsSubscriptionActive()) CloseWith(true);
    });
}

void SubscriptionSignupDialog::OnOptionClicked(SubscriptionOption& option, int productEtid) {
    if (isBusy || productEtid == selectedEtid) return; // the player cannot change the selection during a purchase
    Select(productEtid);
    option.Punch();
}

void SubscriptionSignupDialog::Select(int productEtid) {
    selectedEtid = productEtid;
    const auto& products = ParametersAs<Params>().Products;
    for (std::size_t i = 0; i < std::min(options.size(), products.size()); ++i)
        options[i]->SetSelected(products[i] == productEtid);
    SafeSetText(PromotionDurationTextLabel, game::Shop, "subscribe_price",
                {{"price", PriceOf(productEtid)}, {"period", SubscriptionDialogUtils::GetDurationLabel(productEtid)}});
    DisclaimerText->SetText(SubscriptionDialogUtils::GetDisclaimerText(productEtid));
}

platform::DetachedTask<void> SubscriptionSignupDialog::Subscribe() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !selectedEtid) co_return;
    const PurchaseResult bought = co_await PurchaseSubscription(selectedEtid, "subscription_signup");
    if (bought && node) CloseWith(true);
}

void SubscriptionSignupDialog::Close() {
    if (IsPurchaseRunning()) return;
    if (!answer) {
        PlayClip("PopupClose");
        Trace::Log("Dismiss Subscription " + GetTraceName());
    }
    AnswerDialog::Close();
}

} // namespace client
