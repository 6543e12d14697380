#pragma once

#include "economy/shop/ShopItemView.h"

namespace client {

/// The subscription among the things of the shop: one length with its price, or what it brings, perhaps with the prize
/// wheel beside it. Which of these, its layout says.
class SubscriptionShopItem : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnSubscribeClicked() { WrapErrors(Subscribe()); }
    void OnShopWheelClicked();
    platform::Errand<void> Subscribe();

    platform::Ref<platform::Text> SmallText, BigText, SubscribeButtonText;
    platform::Ref<platform::Node> SplitState, FullShopWheelState;
};

} // namespace client
