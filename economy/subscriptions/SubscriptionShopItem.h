#pragma once

#include "economy/shop/ShopItemView.h"

namespace client {

/// The shop's card for the subscription. Depending on the layout, it shows one subscription period with its price, or
/// the benefits of a subscription. Some layouts also contain the shop's prize wheel; subscribers then see only the
/// wheel.
class SubscriptionShopItem : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnSubscribeClicked() { WrapErrors(Subscribe()); }
    void OnShopWheelClicked();
    platform::DetachedTask<void> Subscribe();

    platform::Ref<platform::Text> SmallText, BigText, SubscribeButtonText;
    platform::Ref<platform::Node> SplitState, FullShopWheelState;
};

} // namespace client
