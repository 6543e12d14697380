#include "match/board/QuibbletsPlaceableLetter.h"

#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "match/board/TurnLetters.h"
#include "platform/core/Random.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"
#include "platform/run/WindowLoop.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace platform;

Rect WorldRect(const Node& node) {
    const auto corners = node.WorldCorners();
    const auto [left, right] = std::ranges::minmax({corners[0].x, corners[2].x});
    const auto [low, high] = std::ranges::minmax({corners[0].y, corners[2].y});
    return {left, low, right - left, high - low};
}

float ViewHeight() { return 2 * Engine::Get().ScreenToWorld(Engine::Get().ScreenSize()).y; }

void QuibbletsPlaceableLetter::Describe(Description& d) {
    d.Bind<&QuibbletsPlaceableLetter::LetterLabel, &QuibbletsPlaceableLetter::Visuals,
           &QuibbletsPlaceableLetter::TargetRect, &QuibbletsPlaceableLetter::ExtendedGrabSurface,
           &QuibbletsPlaceableLetter::ContainerGroup>();
    d.Optional<&QuibbletsPlaceableLetter::Resting, &QuibbletsPlaceableLetter::Lifted,
               &QuibbletsPlaceableLetter::WrongEdge, &QuibbletsPlaceableLetter::CosmeticTile,
               &QuibbletsPlaceableLetter::SurvivorCorrect>();
}

void QuibbletsPlaceableLetter::Init(TurnLetters& owner, std::string value) {
    turnLetters = owner;
    letter = std::move(value);
    LetterLabel->SetText(ToUpper(letter));
    Lift(false);
}

void QuibbletsPlaceableLetter::SetTileStyle(const game::AssetRef* style) {
    SafeSetActive(CosmeticTile, style != nullptr);
    if (style) SafeSetIcon(CosmeticTile, *style);
    LetterLabel->node->SetScale(style ? StyledLetterScale : 1);
}

Rect QuibbletsPlaceableLetter::TargetArea() const { return WorldRect(*TargetRect); }

void QuibbletsPlaceableLetter::Lift(bool lifted) {
    if (Resting) Resting->SetActive(!lifted);
    if (Lifted) Lifted->SetActive(lifted);
    StopTweens(*Visuals);
    Visuals->SetAnchoredPosition({0, 0});
    ScaleTo(*Visuals, lifted ? LetterScaleFactor : 1, {Seconds(.09), Ease::OutQuad});
}

void QuibbletsPlaceableLetter::OnPointerDown(PointerEvent& event) {
    event.hasDragThreshold = false;
    pressPosition = event.position;
    if (isDraggable) Lift(true);
}

void QuibbletsPlaceableLetter::OnPointerUp(PointerEvent&) {
    Lift(false);
    if (!isBeingDragged) turnLetters->OnLetterTapped(*this);
}

void QuibbletsPlaceableLetter::OnDragStart(PointerEvent& event) {
    if (!isDraggable) return;
    isBeingDragged = true;
    Lift(true);
    PlayClip("LetterPickUp");
    PlayExpression(HapticsExpression::ImpactLight);
    turnLetters->OnLetterBeganDragging(*this);
    const Vec3 oldPosition = node->WorldPosition();
    OnDrag(event);
    // The letter is above the finger now. Its picture starts at the old place and follows quickly.
    Visuals->SetWorldPosition(oldPosition);
    MoveTo(*Visuals, {0, 0}, {Seconds(.09), Ease::OutQuad});
}

void QuibbletsPlaceableLetter::OnDrag(PointerEvent& event) {
    if (!isBeingDragged) return;
    const Vec3 finger = Engine::Get().ScreenToWorld(event.position);
    // A finger would hide the letter, so the letter floats above it. A mouse pointer does not hide the letter.
    const float height = event.pointer == WindowLoop::mouse ? 0 : turnLetters->HeightAboveFinger(finger.y);
    node->SetWorldPosition({finger.x, finger.y + height, node->WorldPosition().z});
    turnLetters->OnLetterDragged(*this);
}

void QuibbletsPlaceableLetter::OnDragEnd(PointerEvent& event) {
    if (!isBeingDragged) return;
    isBeingDragged = false;
    Lift(false);
    turnLetters->OnLetterDropped(*this);
    const Vec2 moved = event.position - pressPosition;
    // A very short drag counts as a tap.
    if (std::hypot(moved.x, moved.y) < Engine::Get().ScreenSize().x * .02f) turnLetters->OnLetterTapped(*this);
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
    PlayClip("LetterScoreIncorrect");
    node->SetParent(&turnLetters->DragLayer(),
                    Keep::PlaceOnScreen); // the drag layer lies above the neighbouring letters
    if (WrongEdge) WrongEdge->SetActive(true);
    co_await PunchPosition(*ContainerGroup->node, {50, 0}, Seconds(.6 / speed), {10, 1});
    if (WrongEdge) WrongEdge->SetActive(false);
}

Task<void> QuibbletsPlaceableLetter::ShowSurvivorCorrect() {
    if (!SurvivorCorrect) co_return;
    const Timing fadeTiming{Seconds(.5), Ease::OutCubic};
    auto& checkmark = *SurvivorCorrect;
    checkmark.node->SetActive(true);
    checkmark.node->SetAnchoredPosition({0, 0});
    checkmark.SetOpacity(0);
    MoveYTo(*checkmark.node, 60, fadeTiming);
    co_await FadeTo(checkmark, 1, fadeTiming);
    co_await Wait(std::chrono::milliseconds(500));
    co_await FadeTo(checkmark, 0, fadeTiming);
    checkmark.node->SetActive(false);
}

Task<void> QuibbletsPlaceableLetter::PlayIntro(Intro intro, int index, Vec3 rollStart) {
    constexpr Seconds halfDuration(.275), popDuration(.35);
    ContainerGroup->opacity = 0;
    if (intro != Intro::Roll) co_await Wait(std::chrono::milliseconds(index * 110));
    PlayClip(intro == Intro::Roll ? "DiceRoll" : "LetterPlacedInTray");
    Node& body = *ContainerGroup->node;
    if (intro == Intro::Plain) {
        FadeTo(*ContainerGroup, 1, {popDuration});
        body.SetScale(1.5f);
        co_await ScaleTo(body, 1, {popDuration, Ease::OutBack});
        co_return;
    }
    // The letter turns while it flies up and down again. With Intro::Roll, it also flies from `rollStart` to its place.
    ContainerGroup->opacity = 1;
    body.SetWorldPosition(body.WorldPosition() + Vec3{0, ViewHeight() / 6, 0});
    const float riseHeight = body.AnchoredPosition().y;
    body.SetAnchoredPosition({0, 0});
    const bool isRolled = intro == Intro::Roll;
    if (isRolled) {
        body.SetScale(.5f);
        std::uniform_real_distribution<float> angles(90, 270);
        body.SetAngle(angles(CosmeticRandom()));
        RotateTo(body, 0, {halfDuration * 2});
        body.SetWorldPosition(rollStart);
        MoveXTo(body, 0, {halfDuration * 2});
    } else {
        RotateBy(body, 360, {halfDuration * 2});
    }
    TweenSequence()
        .Then(ScaleTo(body, isRolled ? 1.4f : 1.3f, {halfDuration, Ease::InOutSine}))
        .Then(ScaleTo(body, 1, {halfDuration, Ease::InSine}))
        .Start();
    co_await TweenSequence()
        .Then(MoveYTo(body, riseHeight, {halfDuration, Ease::InOutSine}))
        .Then(MoveYTo(body, 0, {halfDuration, Ease::InSine}))
        .Start();
    body.SetAngle(0);
}

} // namespace client
