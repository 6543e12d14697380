#pragma once

#include "economy/store/PriceLabel.h"
#include "progression/reward_pass/RewardPassChallenges.h"
#include "progression/reward_pass/RewardPassTiers.h"

namespace client {

/// The page of the reward pass. Shows the season, its challenges and its tiers.
class RewardPassView : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    /// Updates the page. Does nothing while the page is hidden, or while a reward is being claimed or shown.
    void Reload();
    void ShowHeader();
    void OnHelpClicked();
    void OnActivateClicked();

    /// Animates the keys of a claimed challenge, which fly from its card to the next tier.
    platform::Task<void> PlayAchievementClaimAnimation(platform::Ref<RewardPassAchievementUI> card, int keys);
    platform::Task<void> AnimateKeyReward(platform::Ref<platform::Node> key, int index, int count, int keys);

    platform::Ref<RewardPassAchievementScroller> achievementScroller;
    platform::Ref<RewardPassScroller> rewardsScroller;
    platform::Ref<StateSwitch> stateSwitch; // states: "premium", "normal", "over"
    platform::Ref<TimeLeftLabel> eventTimeLabel, nextEventTimeLabel;
    platform::Ref<PriceLabel> priceText;
    platform::Ref<platform::Text> keysText;
    platform::Ref<platform::Node> tileRewardContainer, tileIcon;
    platform::Ref<platform::Text> tileTierLabel;
    bool isReady = false;
};

class RewardPassTabBadge : public platform::Component {
    void OnFirstFrame() override;
    void Render();
};

/// The home screen's card for the reward pass. Shows whether there is a reward to claim.
class RewardPassCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Setup();
    void OnClick();

    platform::Ref<StateSwitch> stateSwitch; // states: "default", "claimable"
    platform::Ref<platform::Text> tierText;
};

} // namespace client
