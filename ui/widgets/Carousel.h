#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/AnimationPlayer.h"
#include "ui/widgets/CarouselDot.h"

namespace client {

/// Shows one of several pages. They slide in by buttons, by swipes, or by themselves while nobody touches them.
class Carousel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Pages in place of those of the layout; Init follows.
    void SetPages(std::vector<platform::Ref<platform::Node>> pages, std::vector<platform::Ref<CarouselDot>> dots) {
        Contents = std::move(pages);
        Dots = std::move(dots);
    }
    /// The first page, before the pager is on screen: it does not move by itself until BeginDisplay.
    void Init();
    /// The first page, and the time runs.
    void Reset();
    void BeginDisplay();

    int ActiveIndex() const { return activeIndex; }
    /// Every page has been reached by going forward; told again with each further step.
    std::function<void()> OnAllContentViewed;
    std::function<void(int index)> OnActiveIndexChanged;

    void AdvanceCarousel(bool automatic);
    void ReverseCarousel();

    // --- For the buttons and the touch area of the layout.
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
    /// Where a slide may have left it elsewhere.
    void PutInPlace(platform::Node& page) const;
    /// Slides to a page, which comes in from the right when going forward.
    void MoveTo(int next, bool forward, float duration);
    void AdjustButtonVisibility();
    void UpdateDots();
    void SetTouched(bool isTouched);
    bool CanSwipe() const { return !isAnimatingTransition && !isSwipeActive; }
    int PageCount() const { return int(Contents.size()); }

    std::vector<platform::Ref<platform::Node>> Contents;
    std::vector<platform::Ref<CarouselDot>> Dots;
    std::vector<platform::Ref<platform::AnimationPlayer>> Animations; // one per page, or none
    platform::Ref<platform::Node> BackButton, ForwardButton;
    platform::Vec2 OffScreenAnchorPositionRight{1242, 0}, OffScreenAnchorPositionLeft{-1242, 0}, AnchorPositionCenter;
    float SwipeThreshold = 50; // points
    bool ShouldLoop = true, DoAutoRotation = false;
    // Seconds: between two automatic steps, after the last touch, and after the start.
    float AutoRotationSpeed = 5, AutoRotationDelay = 5, AutoRotationInitialDelay = 0;
    float AutoAnimationSpeed = 0, ManualAnimationSpeed = 0; // seconds of a slide

    int activeIndex = 0;
    std::set<int> remainingIndices; // not yet reached by going forward
    bool isAnimatingTransition = false, isSwipeActive = false, isTouchActive = false;
    std::optional<platform::Seconds> lastFingerUp, lastRotation, initTime;
};

} // namespace client
