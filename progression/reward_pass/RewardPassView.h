#pragma once

#include "progression/achievements/AchievementUI.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A challenge, which others may take the place of for coins.
class PassChallengeCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

private:
    void OnNewDataReceived() override { Refresh(); }
    void OnSkipClicked();

    platform::Ref<AchievementUI> row;
    platform::Ref<platform::Node> skipButton;
    platform::Ref<platform::Text> skipCostText;
};

/// A tier with what it pays everybody, and what it pays who has the pass.
class PassTierCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

private:
    void OnNewDataReceived() override { Refresh(); }
    void ShowReward(const platform::Ref<ShopBundleSingleItem>& item, const platform::Ref<StateSwitch>& look,
                    const std::optional<game::Grant>& grant, bool isClaimed, bool isWaiting);
    void OnClaimClicked() { WrapErrors(Claim(false)); }
    void OnPremiumClicked() { WrapErrors(Claim(true)); }
    platform::Errand<void> Claim(bool premium);

    platform::Ref<ShopBundleSingleItem> normalItem, premiumItem;
    platform::Ref<StateSwitch> normalItemStateSwitch, premiumItemStateSwitch; // "normal", "claimable", "claimed"
    platform::Ref<StateSwitch> tierStateSwitch;                               // "prev", "current", "next"
    std::vector<platform::Ref<platform::Text>> tierNumberLabel;
    platform::Ref<platform::Text> progressText;
};

/// The page of the reward pass: the season, its challenges, its tiers.
class RewardPassView : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void Reload();
    void ShowHeader();
    void OnHelpClicked();
    void OnActivateClicked();

    platform::Ref<ScrollingListMultiView> list;
    platform::Ref<StateSwitch> stateSwitch; // "premium", "normal"
    platform::Ref<TimeLeftLabel> eventTimeLabel;
    platform::Ref<platform::Text> keysText;
    platform::Ref<platform::Node> tileRewardContainer, tileIcon;
    platform::Ref<platform::Text> tileTierLabel;
    std::vector<int> shownChallenges;
    bool wasPremium = false;
};

/// On the pass's tab: how much waits to be claimed.
class RewardPassTabBadge : public platform::Component {
    void OnFirstFrame() override;
    void Render();
};

/// The pass's card at home; it says when a challenge can be fetched.
class RewardPassCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Setup();
    void OnClick();

    platform::Ref<StateSwitch> stateSwitch; // "default", "claimable"
    platform::Ref<platform::Text> tierText;
};

} // namespace client
