#pragma once

#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// The season's pass for money, with what it would bring at once.
class RewardPassPurchaseDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseClicked() { WrapErrors(Buy()); }
    platform::Errand<void> Buy();

    platform::Ref<PriceLabel> priceText;
    platform::Ref<platform::Node> rewardListContainer;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItemTemplate;
    bool isBusy = false;
};

/// Whoever buys it gets at once what his tiers pay with it.
platform::Errand<void> OfferRewardPass();

} // namespace client
