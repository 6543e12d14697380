#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/AnimationPlayer.h"
#include "ui/widgets/CarouselDot.h"

namespace client {

/// Shows one of several pages. The page changes when the player taps a button or swipes. With `DoAutoRotation`, it also
/// changes automatically while the player does not touch the carousel.
class Carousel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Replaces the pages that the layout has defined. Call Init afterwards.
    void SetPages(std::vector<platform::Ref<platform::Node>> pages, std::vector<platform::Ref<CarouselDot>> dots) {
        Contents = std::move(pages);
        Dots = std::move(dots);
    }
    /// Shows the first page. Call this before the carousel is on screen. The pages do not change automatically until
    /// BeginDisplay or Reset is called.
    void Init();
    /// Shows the first page and starts automatic page changes.
    void Reset();
    void BeginDisplay();

    int ActiveIndex() const { return activeIndex; }
    /// Called when forward steps have shown all pages, and again after each further forward step.
    std::function<void()> OnAllContentViewed;
    std::function<void(int index)> OnActiveIndexChanged;

    void AdvanceCarousel(bool automatic);
    void ReverseCarousel();

    // --- Called by the buttons and the touch area in the layout.
    void OnForwardClicked();
    void OnBackClicked();
    void OnPointerDown() { SetTouched(true); }
    void OnPointerUp() { SetTouched(false); }
    void OnSwipeOverlayDrag(platform::PointerEvent& event);
    void HandleSwipeLeft();
    void HandleSwipeRight();

private:
    void OnFrame() override;
    void ShowFirstPage();
    /// Moves a page back to the centre, since an interrupted slide may have left it elsewhere.
    void CentrePage(platform::Node& page) const;
    /// Slides to another page. With `forward`, the new page comes in from the right, otherwise from the left.
    void MoveTo(int next, bool forward, float duration);
    void AdjustButtonVisibility();
    void UpdateDots();
    void SetTouched(bool isTouched);
    bool CanSwipe() const { return !isAnimatingTransition && !isSwipeActive; }
    int PageCount() const { return int(Contents.size()); }

    std::vector<platform::Ref<platform::Node>> Contents;
    std::vector<platform::Ref<CarouselDot>> Dots;
    std::vector<platform::Ref<platform::AnimationPlayer>> Animations; // one animation per page, or an empty list
    platform::Ref<platform::Node> BackButton, ForwardButton;
    platform::Vec2 OffScreenAnchorPositionRight{1242, 0}, OffScreenAnchorPositionLeft{-1242, 0}, AnchorPositionCenter;
    float SwipeThreshold = 50; // minimum length of a swipe, in points
    bool ShouldLoop = true, DoAutoRotation = false;
    // In seconds. `AutoRotationSpeed`: time between two automatic page changes. `AutoRotationDelay`: minimum time from
    // the last touch to the next automatic change. `AutoRotationInitialDelay`: time before the first change.
    float AutoRotationSpeed = 5, AutoRotationDelay = 5, AutoRotationInitialDelay = 0;
    /// Duration of a slide in seconds, for automatic and manual page changes.
    float AutoAnimationSpeed = 0, ManualAnimationSpeed = 0;

    int activeIndex = 0;
    std::set<int> unseenPages; // pages not shown yet; pages reached by moving backwards do not count as shown
    bool isAnimatingTransition = false, isSwipeActive = false, isTouchActive = false;
    std::optional<platform::Seconds> lastFingerUp, lastRotation, initTime;
};

} // namespace client
