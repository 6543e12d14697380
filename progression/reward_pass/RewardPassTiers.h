#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class RewardPassRewardItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

    /// Prepares the cell for the arrival of new keys. AnimateKeyInc is called for each key that arrives, but only the
    /// first call starts the animation.
    void ResetKeysIncAnim() { firstKeyArrived = false; }
    void AnimateKeyInc(int keyAmount);
    /// The node to which the keys fly.
    platform::Ref<platform::Node> tierRectT;

private:
    void OnNewDataReceived() override { Refresh(); }
    /// Shows the tier's normal or premium reward. `claimed` is the index of the last tier whose reward the player has
    /// claimed; -1 for none.
    void ShowReward(bool premium, const std::optional<game::Grant>& grant, int claimed);
    void OnClaimClicked() { WrapErrors(Claim(false)); }
    void OnPremiumClicked() { WrapErrors(Claim(true)); }
    platform::DetachedTask<void> Claim(bool premium);
    int Tier() const;

    platform::Ref<ShopBundleSingleItem> normalItem, premiumItem;
    /// States: "normal", "claimable", "claimed"; for the premium reward also "needsPass"
    platform::Ref<StateSwitch> normalItemStateSwitch, premiumItemStateSwitch;
    platform::Ref<StateSwitch> tierStateSwitch; // states: "prev", "current", "next"
    std::vector<platform::Ref<platform::Text>> tierNumberLabel;
    platform::Ref<platform::Text> progressText;
    platform::Ref<platform::Node> progressContainer, premiumLock;
    platform::Ref<platform::Image> progressBar;
    platform::Ref<platform::OpacityGroup> rays;
    /// The numbers in the progress text, such as "3/10": the keys earned since the previous tier, and the keys needed
    /// for this tier.
    int fromKeysAmt = 0, toKeysAmt = 0;
    bool firstKeyArrived = false;
};

/// A list of all tiers, with the first one at the top.
class RewardPassScroller : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Rebuilds the list, and scrolls to the first tier whose reward the player has not claimed.
    void ReloadData();
    /// Updates the tiers without scrolling. If the number of tiers has changed, calls ReloadData instead.
    void Refresh();
    /// Scrolls to the first tier whose reward the player has not claimed.
    void ScrollToCurrent(platform::Seconds duration);
    /// Scrolls to the first tier that the player has not reached.
    void ScrollToNext(platform::Seconds duration);
    /// Returns the cell of the first tier that the player has not reached, or of the last tier if all are reached.
    /// Returns null if the cell is not visible.
    RewardPassRewardItem* GetCurrentRewardItem() const;

private:
    void JumpTo(int tier, platform::Seconds duration);

    platform::Ref<ScrollingListView> list;
    /// Both values are those of the last update. `nextTier` is the index of the first tier that the player has not
    /// completed; once all are complete, that of the last tier.
    int shownTierCount = 0, nextTier = 0;
};

} // namespace client
