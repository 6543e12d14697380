#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The home screen's card of the crowns chest. Shows how full the chest is and when it can be opened again, and offers
/// a video for one more crown.
class CrownsChestCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

    /// Opens a full chest and shows the rewards. Static, since the screen after a match calls it too.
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
    platform::Ref<StateSwitch> VideoOffer;
    std::vector<platform::Ref<ProgressBar>> ProgressFill; // two bars: one in InProgressState, one in CollectState
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes;
    platform::Seconds lastTick{0};
    bool isWatching = false;
};

} // namespace client
