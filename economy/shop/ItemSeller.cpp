#include "economy/shop/ItemSeller.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/shop/ShopContents.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/Subscriptions.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/OutOfPremium.h"

namespace client {

using game::ShoppingContext;

void ItemSeller::OnFirstFrame() {
    auto& events = GameState::Player->events;
    events.On<game::StartLTOModelEvent>(*this, [this](const auto&) { Rebuild(); });
    // Updates the items after a purchase, since it may have used up the bonus for the first purchase.
    events.On<game::ConsumablePurchasedModelEvent>(*this, [this](const auto&) { Rebuild(); });
}

platform::DetachedTask<void> ItemSeller::BeginPurchase(std::shared_ptr<const game::ShopItem> item) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    Stats::Count(StatsAction::shop_begin_currency_purchase, {{StatsProp::item_id, item->item_id()}});
    const platform::Time now = GameTime::Now();
    if (!game::FindShopItem(*GameState::Player, game::KnownETs::MainShopEtid, item->item_id(), now)) {
        Rebuild(); // the item is no longer on sale
        co_return;
    }
    const auto costs = game::GetCost(*item, *GameState::Player, now);
    if (costs.empty()) co_return;
    if (const auto affordable = game::CheckCosts(*GameState::Player, costs, now); !affordable) {
        const int currencyEtid = affordable.FirstFailedRequirement->check_subject_id();
        const bool wantsMore = co_await DisplayOutOfPremium({costs.begin(), costs.end()}, currencyEtid);
        if (node)
            // Rebuild updates the items, since the player may have bought something in the dialog.
            wantsMore ? ShowCurrencyShelf(currencyEtid) : Rebuild();
        co_return;
    }
    const auto result =
        co_await Enqueue(game::CreatePurchaseShopItemCommand(item->item_id(), game::KnownETs::MainShopEtid));
    if (!result.successful()) co_return;
    const auto& grants = result.generic_grants_command_result().grants();
    co_await Celebrate({grants.begin(), grants.end()});
}

platform::DetachedTask<void> ItemSeller::BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const int product = item->iap_entity_template_id();
    if (const int alternativesOffer = LTOBundleDialog::FindOfferWithAlternatives(product)) {
        if (!co_await LTOBundleDialog::Display(alternativesOffer)) co_return;
        answer.DidPurchase = true;
        if (node) Rebuild();
        co_return;
    }
    const PurchaseResult purchase = co_await PurchaseProduct(product, Source());
    if (purchase) co_await Celebrate(purchase.Grants);
}

platform::DetachedTask<void> ItemSeller::BeginSubscription(std::string forcedProduct) {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !co_await SubscribeOnTap(std::move(forcedProduct)) || !node) co_return;
    answer.DidPurchase = true;
    Close(); // an open shop does not update its tabs, and would still offer a subscription
}

platform::DetachedTask<void> ItemSeller::OfferMissingCurrency(int currencyEtid) {
    const bool wantsMore = co_await DisplayOutOfPremium(1, currencyEtid, true);
    if (wantsMore && node) ShowCurrencyShelf(currencyEtid);
}

void ItemSeller::ShowCurrencyShelf(int currencyEtid) {
    ShowShelfFor(currencyEtid == game::KnownETs::ResourceGems ? ShoppingContext::PremiumCurrency
                                                              : ShoppingContext::OOR);
}

platform::DetachedTask<void> ItemSeller::Celebrate(std::vector<game::Grant> rewards) {
    answer.DidPurchase = true;
    if (node) Rebuild();
    co_await IAPCelebrationDialog::Display(std::move(rewards), true);
}

void ItemSeller::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // stays open while a purchase is running
}

} // namespace client
