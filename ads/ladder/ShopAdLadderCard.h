#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The ladder's card in the shop: shows the next step and opens the whole ladder.
class ShopAdLadderCard : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnClicked() { WrapErrors(Open()); }
    void OnWatchClicked() { WrapErrors(ClaimStep()); }
    platform::Task<void> Open();
    platform::DetachedTask<void> ClaimStep();

    platform::Ref<ProgressBar> progress;
    platform::Ref<TimeLeftLabel> timer;
    platform::Ref<StateSwitch> nextStep; // what it costs: "free", "video"; "none" once all are done
};

} // namespace client
