#include "ui/widgets/Carousel.h"

#include "platform/core/MainLoop.h"
#include "platform/motion/Move.h"
#include "platform/scene/Description.h"

namespace client {

using platform::Node;
using platform::Seconds;

namespace {
Seconds Now() { return platform::MainLoop::Get().RealTime(); }
} // namespace

void Carousel::Describe(platform::Description& d) {
    d.Optional<&Carousel::Contents, &Carousel::Dots, &Carousel::Animations, &Carousel::BackButton,
               &Carousel::ForwardButton, &Carousel::OffScreenAnchorPositionRight,
               &Carousel::OffScreenAnchorPositionLeft, &Carousel::AnchorPositionCenter, &Carousel::SwipeThreshold,
               &Carousel::ShouldLoop, &Carousel::DoAutoRotation, &Carousel::AutoRotationSpeed,
               &Carousel::AutoRotationDelay, &Carousel::AutoRotationInitialDelay, &Carousel::AutoAnimationSpeed,
               &Carousel::ManualAnimationSpeed>();
    d.Optional<&Carousel::OnForwardClicked, &Carousel::OnBackClicked, &Carousel::OnPointerDown, &Carousel::OnPointerUp,
               &Carousel::OnSwipeOverlayDrag, &Carousel::HandleSwipeLeft, &Carousel::HandleSwipeRight>();
}

// --- The first page

void Carousel::ShowFirstPage() {
    unseenPages.clear();
    for (int i = 1; i < PageCount(); ++i) unseenPages.insert(i);
    activeIndex = 0;
    isAnimatingTransition = false;
    for (int i = 0; i < PageCount(); ++i) {
        StopTweens(*Contents[i]);
        Contents[i]->SetActive(i == 0);
    }
    if (!Contents.empty()) CentrePage(*Contents[0]);
    UpdateDots();
    AdjustButtonVisibility();
    if (OnActiveIndexChanged) OnActiveIndexChanged(0);
}

void Carousel::CentrePage(Node& page) const {
    if (std::max(AutoAnimationSpeed, ManualAnimationSpeed) > 0)
        page.SetAnchoredPosition({AnchorPositionCenter.x, page.AnchoredPosition().y});
}

void Carousel::Init() {
    isTouchActive = true;
    ShowFirstPage();
}

void Carousel::Reset() {
    BeginDisplay();
    ShowFirstPage();
}

void Carousel::BeginDisplay() {
    isTouchActive = false;
    initTime = Now();
}

// --- Moving

void Carousel::AdvanceCarousel(bool automatic) {
    if (isAnimatingTransition || Contents.empty()) return;
    const int next = (activeIndex + 1) % PageCount();
    if (next == 0 && !ShouldLoop) return;
    unseenPages.erase(next);
    MoveTo(next, true, automatic ? AutoAnimationSpeed : ManualAnimationSpeed);
    if (unseenPages.empty() && OnAllContentViewed) OnAllContentViewed();
}

void Carousel::ReverseCarousel() {
    if (isAnimatingTransition || Contents.empty() || (activeIndex == 0 && !ShouldLoop)) return;
    MoveTo((activeIndex + PageCount() - 1) % PageCount(), false, ManualAnimationSpeed);
}

void Carousel::MoveTo(int next, bool forward, float duration) {
    Node& previousPage = *Contents[activeIndex];
    Node& page = *Contents[next];
    const bool isOnlyPage = next == activeIndex;
    activeIndex = next;
    page.SetActive(true);
    if (Animations.size() == Contents.size() && Animations[next]) { // restarts the animation of the new page
        Animations[next]->SetEnabled(false);
        Animations[next]->SetEnabled(true);
    }
    AdjustButtonVisibility();
    UpdateDots();

    if (duration <= 0) {
        CentrePage(page);
        for (int i = 0; i < PageCount(); ++i) Contents[i]->SetActive(i == activeIndex);
    } else if (!isOnlyPage) {
        const auto& [from, to] = forward ? std::tie(OffScreenAnchorPositionRight, OffScreenAnchorPositionLeft)
                                         : std::tie(OffScreenAnchorPositionLeft, OffScreenAnchorPositionRight);
        const platform::Timing slide{Seconds(duration), platform::Ease::OutQuint};
        isAnimatingTransition = true;
        MoveXTo(previousPage, to.x, slide);
        page.SetAnchoredPosition({from.x, page.AnchoredPosition().y});
        MoveXTo(page, AnchorPositionCenter.x, slide).OnComplete([self = platform::Ref(this)] {
            if (self) self->isAnimatingTransition = false;
        });
    }
    if (OnActiveIndexChanged) OnActiveIndexChanged(activeIndex);
}

void Carousel::AdjustButtonVisibility() {
    if (BackButton) BackButton->SetActive(ShouldLoop || activeIndex > 0);
    if (ForwardButton) ForwardButton->SetActive(ShouldLoop || activeIndex < PageCount() - 1);
}

void Carousel::UpdateDots() {
    for (size_t i = 0; i < Dots.size(); ++i)
        if (Dots[i]) Dots[i]->Toggle(int(i) == activeIndex);
}

// --- Touches

void Carousel::SetTouched(bool isTouched) {
    isSwipeActive = false;
    isTouchActive = isTouched;
    lastFingerUp = Now();
}

void Carousel::OnForwardClicked() {
    lastFingerUp = Now();
    AdvanceCarousel(false);
}

void Carousel::OnBackClicked() {
    lastFingerUp = Now();
    ReverseCarousel();
}

void Carousel::OnSwipeOverlayDrag(platform::PointerEvent& event) {
    const float dragged = event.position.x - event.pressPosition.x;
    if (!event.isDragging || std::abs(dragged) <= SwipeThreshold) return;
    if (dragged > 0)
        HandleSwipeLeft();
    else
        HandleSwipeRight();
}

void Carousel::HandleSwipeLeft() {
    if (!CanSwipe()) return;
    isSwipeActive = true; // only one swipe is detected per touch
    ReverseCarousel();
}

void Carousel::HandleSwipeRight() {
    if (!CanSwipe()) return;
    isSwipeActive = true;
    AdvanceCarousel(false);
}

void Carousel::OnFrame() {
    const Seconds now = Now();
    const auto hasElapsed = [&](const std::optional<Seconds>& since, float time) {
        return !since || (now - *since).count() > time;
    };
    if (!DoAutoRotation || isAnimatingTransition || isTouchActive || isSwipeActive || !initTime) return;
    if ((now - *initTime).count() < AutoRotationInitialDelay || !hasElapsed(lastFingerUp, AutoRotationDelay)) return;
    if (!hasElapsed(lastRotation, AutoRotationSpeed)) return;
    lastRotation = now;
    AdvanceCarousel(true);
}

} // namespace client
