#pragma once

#include "economy/shop/ShopItemView.h"

namespace client {

/// A card that opens another dialog instead of selling something. Its layout selects which.
class ShopEntryItem : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnGoClicked() { WrapErrors(Open()); }
    platform::DetachedTask<void> Open();

    std::string leadsTo;
    platform::Ref<platform::Text> rewardLabel;
    platform::Ref<platform::Node> rewardIcon;
};

} // namespace client
