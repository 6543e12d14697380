#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A tier with what it pays everybody, and what it pays who has the pass. His keys fill the line that leads to it.
class RewardPassRewardItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

    /// Keys have set out for it; the first that arrives shows all of them.
    void ResetKeysIncAnim() { firstKeyArrived = false; }
    void AnimateKeyInc(int keyAmount);
    /// Where they land.
    platform::Ref<platform::Node> tierRectT;

private:
    void OnNewDataReceived() override { Refresh(); }
    void ShowReward(bool premium, const std::optional<game::Grant>& grant, int claimed);
    void OnClaimClicked() { WrapErrors(Claim(false)); }
    void OnPremiumClicked() { WrapErrors(Claim(true)); }
    platform::Errand<void> Claim(bool premium);
    int Tier() const;

    platform::Ref<ShopBundleSingleItem> normalItem, premiumItem;
    /// "normal", "claimable", "claimed"; of the premium one also "needsPass".
    platform::Ref<StateSwitch> normalItemStateSwitch, premiumItemStateSwitch;
    platform::Ref<StateSwitch> tierStateSwitch; // "prev", "current", "next"
    std::vector<platform::Ref<platform::Text>> tierNumberLabel;
    platform::Ref<platform::Text> progressText;
    platform::Ref<platform::Node> progressContainer, premiumLock;
    platform::Ref<platform::Image> progressBar;
    platform::Ref<platform::OpacityGroup> rays;
    int fromKeysAmt = 0, toKeysAmt = 0; // of the step to this tier
    bool firstKeyArrived = false;
};

/// All tiers, from the first down.
class RewardPassScroller : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// From the tier that the player has come to.
    void ReloadData();
    /// Shows the tiers anew where they are, because something has changed.
    void Refresh();
    void ScrollToCurrent(platform::Seconds duration);
    void ScrollToNext(platform::Seconds duration);
    /// The next one, which keys fill; null while it is out of sight.
    RewardPassRewardItem* GetCurrentRewardItem() const;

private:
    void JumpTo(int tier, platform::Seconds duration);

    platform::Ref<ScrollingListView> list;
    int shown = 0, next = 0; // tiers; the next one as it was when they were shown last
};

} // namespace client
