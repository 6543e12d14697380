#include "economy/subscriptions/SubscriptionShopItem.h"

#include "app/GameState.h"
#include "economy/shop/ItemSeller.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "economy/wheel/ShopPrizeWheelDialog.h"
#include "state/ET.h"
#include "state/LivePlayer.h"
#include "state/Purchases.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void SubscriptionShopItem::Describe(platform::Description& d) {
    using Item = SubscriptionShopItem;
    ShopItemView::Describe(d);
    d.Bind<&Item::BigText, &Item::OnSubscribeClicked>();
    d.Optional<&Item::SmallText, &Item::SubscribeButtonText, &Item::SplitState, &Item::FullShopWheelState,
               &Item::OnShopWheelClicked>();
}

void SubscriptionShopItem::Render(std::shared_ptr<const game::ShopItem> item) {
    ShopItemView::Render(item);
    const int product = item->iap_entity_template_id();
    SafeSetText(SmallText, game::Shop, "subscribe_header_text");
    SafeSetText(SubscribeButtonText, game::Shop, "subscribe_button_text");
    SafeSetText(BigText, product ? SubscriptionDialogUtils::GetPromoText(product)
                                 : Loc::alize(game::Shop, "subscribe_big_text"));
    const bool isOffered = !game::IsSubscriber(GameState::Player->record);
    SafeSetActive(SplitState, isOffered);
    SafeSetActive(FullShopWheelState, !isOffered);
}

platform::DetachedTask<void> SubscriptionShopItem::Subscribe() {
    const int product = Item()->iap_entity_template_id();
    auto* shop = node->GetUpwards<ItemSeller>();
    if (!shop) co_return;
    co_await shop->BeginSubscription(product ? ET::GetName(product) : "");
}

void SubscriptionShopItem::OnShopWheelClicked() { WrapErrors(ShopPrizeWheelDialog::DisplayShopPrizeWheel("shop")); }

} // namespace client
