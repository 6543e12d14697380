#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The lobby's card of the crowns chest: how full it is, when it can be opened again, and a video for one more crown.
class CrownsChestCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

    /// Opens a full chest and shows what was in it, also beside the card.
    static platform::Errand<void> BeginCollect();
    /// Whether the player has earned a crown with a video.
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
    platform::Ref<StateSwitch> VideoOffer;                // quiet while a prize for the day's turns waits beside it
    std::vector<platform::Ref<ProgressBar>> ProgressFill; // while it fills, and once it is full
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes;
    platform::Seconds lastTick{0};
    bool isWatching = false;
};

} // namespace client
