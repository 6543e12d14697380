#include "modes/CurrencyShop.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

DetachedTask<bool> EarnFreeCurrency(CurrencyShop shop) {
    if (!shop.IsOpen() || shop.NextVideoAt() || !game::FeatureHooks::IsRewardedVideoAvailable()) co_return false;
    if (shop.Wheel) {
        const bool hasSpun = co_await shop.Wheel();
        if (hasSpun) shop.OnCurrencyEarned();
        co_return hasSpun;
    }
    const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
        {.Reason = shop.Source, .Placement = shop.Source, .RewardedAmount = -1, .Reward = {shop.VideoCommand()}});
    if (!watched) co_return false;
    shop.OnCurrencyEarned();
    for (const auto& result : watched.Given)
        if (const auto& grants = result.generic_grants_command_result().grants(); !grants.empty())
            co_await ChestOpenedDialog::DisplayAsOverlay({grants.begin(), grants.end()});
    co_return true;
}

void VideoOfferView::Show(const CurrencyShop& shop, std::function<void()> onChanged) const {
    const bool isVideoAvailable = shop.IsOpen() && game::FeatureHooks::IsRewardedVideoAvailable();
    const auto nextVideoAt = shop.IsOpen() ? shop.NextVideoAt() : std::nullopt;
    Cooldown->SetActive(nextVideoAt.has_value());
    Button->SetActive(!nextVideoAt && isVideoAvailable);
    SafeSetText(RewardAmount, shop.Wheel ? Loc::alize(game::Shop, "prize_wheel_header") : AmountText(shop.VideoAmount));
    SafeSetActive(Currency, !shop.Wheel);
    if (Currency) SetIcon(Currency, shop.CurrencyEtid);
    if (nextVideoAt)
        Timer->Show({.End = *nextVideoAt,
                     .TextKey = TextKey,
                     .Format = &TimeLeftLabel::TwoParts,
                     .OnEnd = std::move(onChanged)});
}

void CurrencyShopDialog::Offer::Describe(platform::Description& d) {
    d.Bind<&Offer::ShopItems, &Offer::Row, &Offer::DiscountContainer, &Offer::DiscountPercent, &Offer::Price>();
    d.Optional<&Offer::IconImage>();
}

void CurrencyShopDialog::Offer::Show(const game::CollectionEventShopItem& item, int currencyEtid) const {
    const auto* product = ET::Find<game::IAPComponent>(item.iap_etid());
    if (!product) return;
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(
        ShopItems, game::GetRequirementPassingGrants(*GameState::Player, product->grants(), GameTime::Now()));
    DiscountContainer->SetActive(item.percent_off() > 0);
    SafeSetText(DiscountPercent, game::General, "percentage_off", {{"num", std::to_string(item.percent_off())}});
    Price->Show(item.iap_etid());
    if (!IconImage) return;
    if (item.icon().path().empty())
        SetIcon(IconImage, currencyEtid);
    else
        SafeSetIcon(IconImage, item.icon());
}

void CurrencyShopDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = CurrencyShopDialog;
    d.Bind<&Dialog::Offers, &Dialog::UseText, &Dialog::RvCurrencyAmount, &Dialog::RvText, &Dialog::RvTimerContainer,
           &Dialog::RvButtonContainer, &Dialog::RvTimerText, &Dialog::CurrencyWidget, &Dialog::OnRvClicked,
           &Dialog::OnPurchaseClicked>();
    d.Optional<&Dialog::CurrencyIcons, &Dialog::CharacterImage, &Dialog::RvLabel>();
}

Task<game::ShopPurchaseResult> CurrencyShopDialog::Display(CurrencyShop shop) {
    const std::string layout = shop.Layout;
    return ShowForAnswer<game::ShopPurchaseResult>(layout.c_str(), std::move(shop));
}

void CurrencyShopDialog::Show() {
    const auto& shop = GetSubject<CurrencyShop>();
    CloseWhenOver(*this, [this, &shop] { return isBusy || shop.IsOpen(); });
    CurrencyWidget->Init(shop.CurrencyEtid);
    for (const auto& icon : CurrencyIcons) SetIcon(icon, shop.CurrencyEtid);
    if (!shop.Character.empty()) SafeSetSprite(CharacterImage, shop.Character);
    SafeSetText(UseText, shop.PurposeText);
    SafeSetText(RvCurrencyAmount, AmountText(shop.VideoAmount));
    SafeSetText(RvText, shop.VideoText);
    if (shop.Wheel) {
        SafeSetText(RvCurrencyAmount, "?"); // the amount is unknown until the prize wheel has been spun
        SafeSetText(RvLabel, game::Shop, "prize_wheel_header");
    }
    for (std::size_t slot = 0; slot < Offers.size(); ++slot) {
        const bool isFilled = int(slot) < shop.Offers.size();
        Offers[slot].Row->SetActive(isFilled);
        if (isFilled) Offers[slot].Show(shop.Offers[int(slot)], shop.CurrencyEtid);
    }
    RenderVideoButton();
}

void CurrencyShopDialog::RenderVideoButton() {
    ObserveVideos(*this, [this] { RenderVideoButton(); });
    VideoOfferView{RvButtonContainer, RvTimerContainer, RvTimerText}.Show(GetSubject<CurrencyShop>(),
                                                                          [this] { RenderVideoButton(); });
}

DetachedTask<void> CurrencyShopDialog::WatchVideo() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await EarnFreeCurrency(GetSubject<CurrencyShop>());
    if (node) RenderVideoButton();
}

DetachedTask<void> CurrencyShopDialog::Buy(int slot) {
    const ReentrancyGuard guard(isBusy);
    const auto& shop = GetSubject<CurrencyShop>();
    if (!guard || slot >= shop.Offers.size()) co_return;
    const auto bought = co_await PurchaseProduct(shop.Offers[slot].iap_etid(), shop.Source);
    if (!bought) co_return;
    if (node) CloseWith({.DidPurchase = true});
    co_await IAPCelebrationDialog::Display(bought.Grants, true);
}

} // namespace client
