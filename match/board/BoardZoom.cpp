#include "match/board/BoardZoom.h"

#include "app/ExperimentNames.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::PointerEvent;
using platform::Seconds;
using platform::Vec2;

namespace {
constexpr float maxZoom = 2;
constexpr float zoomPerNotch = .15f;
constexpr Seconds doubleTap{.5};
const platform::Timing glide{Seconds(.5), platform::Ease::OutCubic};

float Distance(Vec2 one, Vec2 other) { return std::hypot(one.x - other.x, one.y - other.y); }
} // namespace

void BoardZoom::Describe(platform::Description& d) {
    ZoomView::Describe(d);
    d.Bind<&BoardZoom::zoomOutIndicator, &BoardZoom::ZoomOut>();
}

void BoardZoom::OnCreated() {
    changed.Add(*this, &BoardZoom::ShowZoomOutIndicator);
    if (auto* played = node->GetUpwards<MatchModel>()) played->changed.Add(*this, &BoardZoom::UpdateFromMatch);
}

void BoardZoom::UpdateFromMatch() {
    const MatchPhase phase = node->GetUpwards<MatchModel>()->Phase();
    const bool isPlaying = phase == MatchPhase::Playing;
    if (std::exchange(takesTouches, isPlaying) == isPlaying || isPlaying) return;
    fingers.clear();
    if (phase == MatchPhase::Judged)
        WrapErrors(ResetZoom());
    else
        Reset(); // the player has left
}

void BoardZoom::ShowZoomOutIndicator() {
    const bool isShown = IsZoomedIn() && game::GetExperimentVariant(ExperimentNames::ZoomTutorialPopup) > 0;
    if (isShown == zoomOutIndicator->interactable) return;
    zoomOutIndicator->interactable = zoomOutIndicator->blocksTouches = isShown;
    StopTweens(*zoomOutIndicator);
    FadeTo(*zoomOutIndicator, isShown ? 1 : 0, {Seconds(.2)});
}

platform::Task<void> BoardZoom::ResetZoom() {
    if (IsZoomedIn()) co_await ZoomTo({0, 0}, 1, glide);
}

void BoardZoom::ZoomOut() { WrapErrors(ResetZoom()); }

bool BoardZoom::IsInSight(const platform::Node& cell) const {
    return !IsZoomedIn() || node->LocalRect().Contains(node->BoundsOf(cell).Centre());
}

void BoardZoom::OnPointerDown(PointerEvent& event) {
    if (!takesTouches || fingers.size() > 1) return;
    isPinched = !fingers.empty();
    fingers[event.pointer] = event.position;
}

void BoardZoom::OnPointerUp(PointerEvent& event) { fingers.erase(event.pointer); }

void BoardZoom::OnPointerClick(PointerEvent& event) {
    if (isPinched) return; // the resting finger of a pinch is no tap
    if (event.under && event.under->GetUpwards<QuibbletsPlaceableLetter>()) return; // the tap is meant for the letter
    if (takesTouches && node->GetUpwards<TurnLetters>()->TakeTap(event.position)) return;
    const auto now = platform::MainLoop::Get().RealTime();
    const bool isDouble = now - std::exchange(lastTap, now) <= doubleTap;
    if (!takesTouches || !isDouble) return;
    lastTap = Seconds(-10); // a third tap starts a new double tap
    const Vec2 point = ToFrame(event.position);
    WrapErrors(IsZoomedIn() ? ZoomTo({0, 0}, 1, glide) : ZoomTo(point * (1 - maxZoom), maxZoom, glide));
}

bool BoardZoom::OnWheel(Vec2 mouse, float notches) {
    if (takesTouches) ZoomAt(mouse, std::clamp(Zoom() + notches * zoomPerNotch, 1.f, maxZoom));
    return takesTouches;
}

void BoardZoom::OnDrag(PointerEvent& event) {
    const auto finger = fingers.find(event.pointer);
    if (!takesTouches || finger == fingers.end()) return;
    if (fingers.size() == 1) {
        if (IsZoomedIn()) PanBy(event.movement);
        finger->second = event.position;
        return;
    }
    const Vec2 still = finger == fingers.begin() ? std::next(finger)->second : fingers.begin()->second;
    const float before = Distance(still, finger->second), after = Distance(still, event.position);
    finger->second = event.position;
    if (before > 0) ZoomAt(still, std::clamp(Zoom() * after / before, 1.f, maxZoom));
}

} // namespace client
