#pragma once

#include "platform/motion/Tween.h"
#include "progression/achievements/AchievementUI.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Whether a challenge may be replaced. Asks the player if progress would be lost. Names the challenge, because the
/// cards scroll automatically.
platform::Task<bool> ConfirmChallengeSkip(int etid);

/// The card of a challenge: its progress, its remaining time, and a button that replaces it for coins.
class RewardPassAchievementUI : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);
    void Setup(const PassChallenge& challenge);
    /// Fades over to the challenge that replaces this one.
    void Swap(const PassChallenge& challenge);
    bool IsSwapping() const { return fading.IsRunning(); }

    /// The key icon of the reward; copies of it fly away.
    platform::Ref<platform::Node> keyObj;

private:
    void OnSkipClicked();

    platform::Ref<AchievementUI> row;
    platform::Ref<StateSwitch> timerSwitch; // "default", "no_timer"
    platform::Ref<TimeLeftLabel> timeLeftText;
    platform::Ref<platform::Node> newBanner, skipButton;
    platform::Ref<platform::Text> skipCostText;
    platform::Tween fading;
};

/// All challenges side by side. They scroll automatically while the player does not touch them.
class RewardPassAchievementScroller : public platform::Component, public ICarouselScrollerDelegate {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Shows the current challenges. Unchanged cards keep their place.
    void ReloadData();
    void ScrollToNextClaimable();

    /// Animates the keys of a claimed challenge.
    std::function<platform::Task<void>(platform::Ref<RewardPassAchievementUI> card, int keys)> OnAchievementClaimed;

private:
    void OnFrame() override;
    void UpdateDots();
    void SetActiveDot();
    int FindClaimable() const;
    void SetAutoScroll(bool isMoving);

    int GetItemCount() override { return int(challenges.size()); }
    CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) override;

    platform::Ref<StateSwitch> stateSwitch; // "default", "empty", "over", "complete"
    platform::Ref<CarouselScroller> carouselScroller;
    platform::Ref<RewardPassAchievementUI> achievementTemplate;
    platform::Ref<CarouselDot> dotTemplate;
    platform::Ref<TimeLeftLabel> newChallengesTimeLabel;
    float timeToAutoScroll = 6; // seconds

    std::vector<PassChallenge> challenges;
    std::vector<platform::Ref<RewardPassAchievementUI>> cards;
    std::vector<platform::Ref<CarouselDot>> dots;
    bool autoScrollEnabled = false;
    float autoScrollTimer = 0;
};

} // namespace client
