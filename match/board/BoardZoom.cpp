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
constexpr Seconds doubleTapTime{.5};
const platform::Timing zoomTiming{Seconds(.5), platform::Ease::OutCubic};

float Distance(Vec2 one, Vec2 other) { return std::hypot(one.x - other.x, one.y - other.y); }
} // namespace

void BoardZoom::Describe(platform::Description& d) {
    ZoomView::Describe(d);
    d.Bind<&BoardZoom::zoomOutIndicator, &BoardZoom::ZoomOut>();
}

void BoardZoom::OnCreated() {
    changed.Add(*this, &BoardZoom::ShowZoomOutIndicator);
    if (auto* model = node->GetUpwards<MatchModel>()) model->changed.Add(*this, &BoardZoom::UpdateFromMatch);
}

void BoardZoom::UpdateFromMatch() {
    const MatchPhase phase = node->GetUpwards<MatchModel>()->Phase();
    const bool isPlaying = phase == MatchPhase::Playing;
    if (std::exchange(acceptsTouches, isPlaying) == isPlaying || isPlaying) return;
    fingers.clear();
    if (phase == MatchPhase::Scoring)
        WrapErrors(ResetZoom());
    else
        Reset(); // the turn was interrupted, for example because the player has left the match
}

void BoardZoom::ShowZoomOutIndicator() {
    const bool isShown = IsZoomedIn() && game::GetExperimentVariant(ExperimentNames::ZoomTutorialPopup) > 0;
    if (isShown == zoomOutIndicator->interactable) return;
    zoomOutIndicator->interactable = zoomOutIndicator->blocksTouches = isShown;
    StopTweens(*zoomOutIndicator);
    FadeTo(*zoomOutIndicator, isShown ? 1 : 0, {Seconds(.2)});
}

platform::Task<void> BoardZoom::ResetZoom() {
    if (IsZoomedIn()) co_await ZoomTo({0, 0}, 1, zoomTiming);
}

void BoardZoom::ZoomOut() { WrapErrors(ResetZoom()); }

bool BoardZoom::IsCellVisible(const platform::Node& cell) const {
    return !IsZoomedIn() || node->LocalRect().Contains(node->BoundsOf(cell).Centre());
}

void BoardZoom::OnPointerDown(PointerEvent& event) {
    if (!acceptsTouches || fingers.size() > 1) return;
    isPinching = !fingers.empty();
    fingers[event.pointer] = event.position;
}

void BoardZoom::OnPointerUp(PointerEvent& event) { fingers.erase(event.pointer); }

void BoardZoom::OnPointerClick(PointerEvent& event) {
    if (isPinching) return; // a finger that rests during a pinch is not a tap
    if (event.under && event.under->GetUpwards<QuibbletsPlaceableLetter>()) return; // the tap is meant for the letter
    if (acceptsTouches && node->GetUpwards<TurnLetters>()->MoveSelectedLetter(event.position)) return;
    const auto now = platform::MainLoop::Get().RealTime();
    const bool isDoubleTap = now - std::exchange(lastTap, now) <= doubleTapTime;
    if (!acceptsTouches || !isDoubleTap) return;
    lastTap = Seconds(-10); // so that a third tap does not count as another double tap
    const Vec2 point = ToFrame(event.position);
    WrapErrors(IsZoomedIn() ? ZoomTo({0, 0}, 1, zoomTiming) : ZoomTo(point * (1 - maxZoom), maxZoom, zoomTiming));
}

bool BoardZoom::OnWheel(Vec2 mouse, float notches) {
    if (acceptsTouches) ZoomAt(mouse, std::clamp(Zoom() + notches * zoomPerNotch, 1.f, maxZoom));
    return acceptsTouches;
}

void BoardZoom::OnDrag(PointerEvent& event) {
    const auto finger = fingers.find(event.pointer);
    if (!acceptsTouches || finger == fingers.end()) return;
    if (fingers.size() == 1) {
        if (IsZoomedIn()) PanBy(event.movement);
        finger->second = event.position;
        return;
    }
    const Vec2 otherFinger = finger == fingers.begin() ? std::next(finger)->second : fingers.begin()->second;
    const float oldDistance = Distance(otherFinger, finger->second),
                newDistance = Distance(otherFinger, event.position);
    finger->second = event.position;
    if (oldDistance > 0) ZoomAt(otherFinger, std::clamp(Zoom() * newDistance / oldDistance, 1.f, maxZoom));
}

} // namespace client
