#pragma once

#include "economy/shop/ShopItemView.h"

namespace client {

/// A shop card that sells nothing itself but opens another dialog. Its layout selects the dialog.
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
