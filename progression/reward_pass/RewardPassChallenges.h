#pragma once

#include "platform/motion/Tween.h"
#include "progression/achievements/AchievementUI.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// What he has reached of a challenge is gone when another one takes its place, so he is asked, with its name: the
/// cards move on by themselves.
platform::Task<bool> MayChallengeGo(int etid);

/// A challenge of the pass, until when it is up, and the button that puts another one in its place for coins.
class RewardPassAchievementUI : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);
    void Setup(const PassChallenge& challenge);
    /// Another one has taken its place.
    void Swap(const PassChallenge& challenge);
    bool IsSwapping() const { return fading.IsRunning(); }

    /// A key where its reward stands: copies of it fly away.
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

/// All challenges side by side. They move on by themselves while nobody touches them.
class RewardPassAchievementScroller : public platform::Component, public ICarouselScrollerDelegate {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Whatever is up now; what is shown already stays where it is.
    void ReloadData();
    void ScrollToNextClaimable();

    /// A challenge was fetched: shows how its keys arrive.
    std::function<platform::Task<void>(platform::Ref<RewardPassAchievementUI> card, int keys)> OnAchievementClaimed;

private:
    void OnFrame() override;
    void UpdateDots();
    void SetActiveDot();
    int FindClaimable() const;
    void Follow(bool isMoving);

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
