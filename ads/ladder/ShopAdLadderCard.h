#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The shop's card for the ad ladder, a series of rewards for videos. Shows the next step, and opens the ladder when
/// tapped.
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
    platform::Ref<StateSwitch> nextStep; // price of the next step: "free" or "video"; "none" if all steps are claimed
};

} // namespace client
