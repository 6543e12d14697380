#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The ladder's card in the shop.
class ShopAdLadderCard : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnClicked() { WrapErrors(Open()); }
    platform::Task<void> Open();

    platform::Ref<ProgressBar> progress;
    platform::Ref<TimeLeftLabel> timer;
};

} // namespace client
