#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A tier with its free and its premium reward. The player's keys fill the bar that leads to it.
class RewardPassRewardItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

    /// Call it before keys fly to this cell. The first key that arrives fills the bar for all of them.
    void ResetKeysIncAnim() { firstKeyArrived = false; }
    void AnimateKeyInc(int keyAmount);
    /// The target of the flying keys.
    platform::Ref<platform::Node> tierRectT;

private:
    void OnNewDataReceived() override { Refresh(); }
    void ShowReward(bool premium, const std::optional<game::Grant>& grant, int claimed);
    void OnClaimClicked() { WrapErrors(Claim(false)); }
    void OnPremiumClicked() { WrapErrors(Claim(true)); }
    platform::DetachedTask<void> Claim(bool premium);
    int Tier() const;

    platform::Ref<ShopBundleSingleItem> normalItem, premiumItem;
    /// "normal", "claimable" or "claimed"; for the premium reward also "needsPass".
    platform::Ref<StateSwitch> normalItemStateSwitch, premiumItemStateSwitch;
    platform::Ref<StateSwitch> tierStateSwitch; // "prev", "current", "next"
    std::vector<platform::Ref<platform::Text>> tierNumberLabel;
    platform::Ref<platform::Text> progressText;
    platform::Ref<platform::Node> progressContainer, premiumLock;
    platform::Ref<platform::Image> progressBar;
    platform::Ref<platform::OpacityGroup> rays;
    int fromKeysAmt = 0, toKeysAmt = 0; // keys beyond the previous tier: owned, needed
    bool firstKeyArrived = false;
};

/// All tiers, the first at the top.
class RewardPassScroller : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Rebuilds the list, and scrolls to the player's current tier.
    void ReloadData();
    /// Updates the tiers without scrolling.
    void Refresh();
    void ScrollToCurrent(platform::Seconds duration);
    void ScrollToNext(platform::Seconds duration);
    /// Returns the cell of the next tier, which keys fill; null if it is not visible.
    RewardPassRewardItem* GetCurrentRewardItem() const;

private:
    void JumpTo(int tier, platform::Seconds duration);

    platform::Ref<ScrollingListView> list;
    int shown = 0, next = 0; // number of tiers, and the next one, as of the last update
};

} // namespace client
