#pragma once

#include "platform/motion/Tween.h"
#include "progression/achievements/AchievementUI.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Asks the player to confirm that a challenge is replaced and its progress is lost. Returns whether the player agrees.
/// If there is no progress, or if the player cannot pay, returns true without a question.
platform::Task<bool> ConfirmChallengeSkip(int etid);

/// A card with a challenge. Shows its progress and its remaining time, and has a button that replaces the challenge for
/// coins.
class RewardPassAchievementUI : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);
    void Setup(const PassChallenge& challenge);
    /// Fades out this challenge and fades in the one that replaces it.
    void Swap(const PassChallenge& challenge);
    bool IsSwapping() const { return fading.IsRunning(); }

    /// The key icon of the reward. Copies of it fly to the tier when the player claims the challenge.
    platform::Ref<platform::Node> keyObj;

private:
    void OnSkipClicked();

    platform::Ref<AchievementUI> row;
    platform::Ref<StateSwitch> timerSwitch; // states: "default", "no_timer"
    platform::Ref<TimeLeftLabel> timeLeftText;
    platform::Ref<platform::Node> newBanner, skipButton;
    platform::Ref<platform::Text> skipCostText;
    platform::Tween fading;
};

/// Shows the cards of all challenges side by side. Three or more cards scroll automatically, except while the player
/// drags them or can claim a reward.
class RewardPassAchievementScroller : public platform::Component, public ICarouselScrollerDelegate {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Shows the current challenges. If only one challenge has changed, replaces only its card.
    void ReloadData();
    void ScrollToNextClaimable();

    /// Called when the player has claimed a challenge, to animate its keys.
    std::function<platform::Task<void>(platform::Ref<RewardPassAchievementUI> card, int keys)> OnAchievementClaimed;

private:
    void OnFrame() override;
    void OnDisabled() override;
    void UpdateDots();
    void SetActiveDot();
    int FindClaimable() const;
    void SetAutoScroll(bool isMoving);

    int GetItemCount() override { return int(challenges.size()); }
    CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) override;

    platform::Ref<StateSwitch> stateSwitch; // states: "default", "empty", "over", "complete"
    platform::Ref<CarouselScroller> carouselScroller;
    platform::Ref<RewardPassAchievementUI> achievementTemplate;
    platform::Ref<CarouselDot> dotTemplate;
    platform::Ref<TimeLeftLabel> newChallengesTimeLabel;
    float timeToAutoScroll = 6; // in seconds

    std::vector<PassChallenge> challenges;
    std::vector<platform::Ref<RewardPassAchievementUI>> cards;
    std::vector<platform::Ref<CarouselDot>> dots;
    bool autoScrollEnabled = false;
    float autoScrollTimer = 0;
};

} // namespace client
