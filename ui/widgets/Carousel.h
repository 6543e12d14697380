#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/AnimationPlayer.h"
#include "ui/widgets/CarouselDot.h"

namespace client {

/// Shows one of several pages. They change by buttons, by swipes, or automatically while the player does not touch
/// them.
class Carousel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Replaces the pages of the layout. Call Init afterwards.
    void SetPages(std::vector<platform::Ref<platform::Node>> pages, std::vector<platform::Ref<CarouselDot>> dots) {
        Contents = std::move(pages);
        Dots = std::move(dots);
    }
    /// Shows the first page before the carousel is on screen. Automatic changes start with BeginDisplay.
    void Init();
    /// Shows the first page and starts automatic changes.
    void Reset();
    void BeginDisplay();

    int ActiveIndex() const { return activeIndex; }
    /// Called when every page has been reached by going forward, and again on each further step forward.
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
    /// Centres a page, which a slide may have left elsewhere.
    void CentrePage(platform::Node& page) const;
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
    std::set<int> remainingIndices; // pages that were not yet reached by going forward
    bool isAnimatingTransition = false, isSwipeActive = false, isTouchActive = false;
    std::optional<platform::Seconds> lastFingerUp, lastRotation, initTime;
};

} // namespace client
