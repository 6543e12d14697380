#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class CrownsChestCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

    /// Opens a full chest and shows the rewards.
    static platform::DetachedTask<void> BeginCollect();
    /// Plays a rewarded video. Returns whether the player has earned the crown.
    platform::Task<bool> BeginW2ECrown();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void Render();
    void OnCollectClicked() { WrapErrors(BeginCollect()); }
    void OnW2ECrownButtonClicked() { WrapErrors(BeginW2ECrown()); }
    void OnChestClicked();

    platform::Ref<platform::Text> TimeRemainingLabel, HowToFill;
    platform::Ref<platform::Node> CooldownState, InProgressState, CollectState, LockedState;
    /// The button that offers a video for a crown.
    platform::Ref<StateSwitch> VideoOffer;
    std::vector<platform::Ref<ProgressBar>> ProgressFill; // two bars: one in InProgressState, one in CollectState
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes;
    platform::Seconds lastTick{0};
    bool isWatching = false;
};

} // namespace client
