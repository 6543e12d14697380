#include "match/board/QuibbletsPlaceableLetter.h"

#include "app/util/Culture.h"
#include "match/board/TurnLetters.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"
#include "platform/motion/Move.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Sound.h"

namespace client {

using namespace platform;

Rect WorldRect(const Node& node) {
    const auto corners = node.WorldCorners();
    const auto [left, right] = std::ranges::minmax({corners[0].x, corners[2].x});
    const auto [low, high] = std::ranges::minmax({corners[0].y, corners[2].y});
    return {left, low, right - left, high - low};
}

void QuibbletsPlaceableLetter::Describe(Description& d) {
    d.Bind<&QuibbletsPlaceableLetter::LetterLabel, &QuibbletsPlaceableLetter::Visuals,
           &QuibbletsPlaceableLetter::TargetRect, &QuibbletsPlaceableLetter::ContainerGroup>();
    d.Optional<&QuibbletsPlaceableLetter::Resting, &QuibbletsPlaceableLetter::Lifted>();
}

void QuibbletsPlaceableLetter::Init(std::string value) {
    letter = std::move(value);
    LetterLabel->SetText(ToUpper(letter));
    Lift(false);
}

Rect QuibbletsPlaceableLetter::TargetArea() const { return WorldRect(*TargetRect); }

void QuibbletsPlaceableLetter::Lift(bool lifted) {
    if (Resting) Resting->SetActive(!lifted);
    if (Lifted) Lifted->SetActive(lifted);
    StopTweens(*Visuals);
    ScaleTo(*Visuals, lifted ? LetterScaleFactor : 1, {Seconds(.09), Ease::OutQuad});
}

void QuibbletsPlaceableLetter::OnPointerDown(PointerEvent& event) {
    event.hasDragThreshold = false;
    if (isDraggable) Lift(true);
}

void QuibbletsPlaceableLetter::OnPointerUp(PointerEvent&) { Lift(false); }

void QuibbletsPlaceableLetter::OnDragStart(PointerEvent& event) {
    if (!isDraggable) return;
    isBeingDragged = true;
    Lift(true);
    Sound::Get().Play("LetterPickUp");
    Devices::Get().sheets.Play(Haptics::LightImpact);
    node->GetUpwards<TurnLetters>()->OnLetterBeganDragging(*this);
    OnDrag(event);
}

void QuibbletsPlaceableLetter::OnDrag(PointerEvent& event) {
    if (!isBeingDragged) return;
    // Under the finger there would be nothing to see of it.
    const Vec2 above{0, WorldRect(*node).height * .25f};
    const Vec3 finger = Engine::Get().ScreenToWorld(event.position);
    node->SetWorldPosition({finger.x + above.x, finger.y + above.y, node->WorldPosition().z});
    node->GetUpwards<TurnLetters>()->OnLetterDragged(*this);
}

void QuibbletsPlaceableLetter::OnDragEnd(PointerEvent&) {
    if (!isBeingDragged) return;
    isBeingDragged = false;
    Lift(false);
    node->GetUpwards<TurnLetters>()->OnLetterDropped(*this);
}

void QuibbletsPlaceableLetter::StopDragging() {
    isBeingDragged = false;
    Lift(false);
}

Task<void> QuibbletsPlaceableLetter::PlayCorrectSequence(float speed) {
    const Timing timing{Seconds(.2 / speed)};
    ScaleTo(*ContainerGroup->node, 1.5f, timing);
    co_await FadeTo(*ContainerGroup, 0, timing);
}

Task<void> QuibbletsPlaceableLetter::PlayIncorrectSequence(float speed) {
    Sound::Get().Play("LetterScoreIncorrect");
    co_await PunchPosition(*ContainerGroup->node, {26, 0}, Seconds(.5 / speed), {6, 1});
}

Task<void> QuibbletsPlaceableLetter::PlayIntro(int index) {
    ContainerGroup->opacity = 0;
    co_await Wait(std::chrono::milliseconds(index * 90));
    if (!ContainerGroup) co_return;
    Sound::Get().Play("LetterPlacedInTray");
    const Timing timing{Seconds(.35), Ease::OutBack};
    FadeTo(*ContainerGroup, 1, {timing.length});
    ContainerGroup->node->SetScale(1.5f);
    co_await ScaleTo(*ContainerGroup->node, 1, timing);
}

} // namespace client
