#pragma once

#include "economy/store/PriceLabel.h"
#include "progression/reward_pass/RewardPassChallenges.h"
#include "progression/reward_pass/RewardPassTiers.h"

namespace client {

/// The page of the reward pass: the season, its challenges, its tiers.
class RewardPassView : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    /// Updates the page, but not while a reward is claimed or shown.
    void Reload();
    void ShowHeader();
    void OnHelpClicked();
    void OnActivateClicked();

    /// Lets the keys of a challenge fly from its card to the tier that they fill.
    platform::Task<void> PlayAchievementClaimAnimation(platform::Ref<RewardPassAchievementUI> card, int keys);
    platform::Task<void> AnimateKeyReward(platform::Ref<platform::Node> key, int number, int count, int keys);

    platform::Ref<RewardPassAchievementScroller> achievementScroller;
    platform::Ref<RewardPassScroller> rewardsScroller;
    platform::Ref<StateSwitch> stateSwitch; // "premium", "normal", "over"
    platform::Ref<TimeLeftLabel> eventTimeLabel, nextEventTimeLabel;
    platform::Ref<PriceLabel> priceText;
    platform::Ref<platform::Text> keysText;
    platform::Ref<platform::Node> tileRewardContainer, tileIcon;
    platform::Ref<platform::Text> tileTierLabel;
    bool isReady = false;
};

/// The badge of the pass's tab: the number of rewards to claim. Between seasons a tap on the tab tells when the next
/// one starts.
class RewardPassTabBadge : public platform::Component {
    void OnFirstFrame() override;
    void Render();
};

/// The pass's card on the home screen; shows whether there is something to claim.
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
