#include "platform/widgets/ScrollView.h"

#include "platform/draw/FadingEdges.h"
#include "platform/input/Input.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

using namespace std::chrono_literals;

namespace {

constexpr Seconds momentumTime = 1.2s, reboundTime = .35s;
constexpr float unitsPerNotch = 160;
constexpr Seconds velocityWindow = .1s; // time over which the speed of a finger is measured

/// Returns how far the content moves when a finger pulls it past its end.
float RubberBand(float overscroll, float size) {
    if (size <= 0) return 0;
    return std::copysign((1 - 1 / (std::abs(overscroll) * .55f / size + 1)) * size, overscroll);
}

/// Returns how far the content is from its nearest allowed position. Negative if the content is too far left or too
/// low.
float DistanceFromBounds(float low, float high, float windowLow, float windowHigh, bool beginsAtTop) {
    float distance = 0;
    if (high - low <= windowHigh - windowLow)
        distance = beginsAtTop ? high - windowHigh : low - windowLow;
    else if (low > windowLow)
        distance = low - windowLow;
    else if (high < windowHigh)
        distance = high - windowHigh;
    return std::abs(distance) < .01f ? 0 : distance; // ignores rounding errors
}

} // namespace

void ScrollView::Describe(Description& d) {
    d.Optional<&ScrollView::content, &ScrollView::horizontal, &ScrollView::vertical>();
    d.Event<&ScrollView::scrolled>("scrolled");
    d.Event<&ScrollView::dragStarted>("dragStart");
    d.Event<&ScrollView::dragEnded>("dragEnd");
}

void ScrollView::OnCreated() {
    node->GetOrAdd<ClipArea>();
    node->GetOrAdd<FadingEdges>().content = &Content();
}

void ScrollView::OnDisabled() {
    isDragged = false;
    StopMovement();
}

Node& ScrollView::Content() {
    if (!content) {
        content = Node::Create("Content", node.Get());
        content->Stretch();
    }
    return *content;
}

void ScrollView::SetContentPosition(Vec2 position) {
    StopMovement();
    MoveContent(position);
}

Vec2 ScrollView::NormalizedPosition() {
    const Rect window = node->LocalRect(), contentBounds = node->BoundsOf(Content());
    const auto share = [](float hidden, float whole) { return whole > 0 ? hidden / whole : 0; };
    return {share(window.x - contentBounds.x, contentBounds.width - window.width),
            share(window.y - contentBounds.y, contentBounds.height - window.height)};
}

void ScrollView::SetNormalizedPosition(Vec2 value) {
    const Rect window = node->LocalRect(), contentBounds = node->BoundsOf(Content());
    const Vec2 hidden = contentBounds.Size() - window.Size();
    // Content that is smaller than the window begins at the window's left or upper edge.
    if (hidden.x < 0) value.x = 0;
    if (hidden.y < 0) value.y = 1;
    SetContentPosition(ContentPosition() +
                       RestrictToAxes(window.Position() - contentBounds.Position() - hidden * value));
}

void ScrollView::StopMovement() {
    momentum.Stop();
    velocity = {};
}

Vec2 ScrollView::OverscrollAt(Vec2 position) {
    if (isEndless) return {};
    const Rect window = node->LocalRect(), contentBounds = node->BoundsOf(Content());
    const Vec2 low = contentBounds.Position() + position - ContentPosition(), high = low + contentBounds.Size();
    return RestrictToAxes({DistanceFromBounds(low.x, high.x, window.x, window.Right(), false),
                           DistanceFromBounds(low.y, high.y, window.y, window.Top(), true)});
}

void ScrollView::MoveContent(Vec2 position) {
    lastPosition = position;
    if (ContentPosition() == position) return;
    Content().SetAnchoredPosition(position);
    scrolled();
}

void ScrollView::OnDragStart(PointerEvent& event) {
    const Vec2 dragged = event.position - event.pressPosition;
    // If the finger moves at a right angle to the scroll direction, the parent scrolls instead. For example, a vertical
    // list scrolls when the finger moves up on a horizontal strip inside it.
    if (horizontal != vertical &&
        std::abs(horizontal ? dragged.y : dragged.x) > std::abs(horizontal ? dragged.x : dragged.y) &&
        PassDragToParent(event, *node))
        return;
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    if (isDragged || !finger) return;
    StopMovement();
    isDragged = true;
    pointer = event.pointer;
    lastFingerPosition = *finger;
    unboundedPosition = lastPosition = ContentPosition();
    samples = {{MainLoop::Get().FrameTime(), unboundedPosition}};
    dragStarted();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!isDragged || event.pointer != pointer) return;
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    if (!finger) return;
    if (ContentPosition() != lastPosition) unboundedPosition = ContentPosition();
    unboundedPosition += RestrictToAxes(*finger - lastFingerPosition);
    lastFingerPosition = *finger;
    const Vec2 overscroll = OverscrollAt(unboundedPosition), size = node->Size();
    MoveContent(unboundedPosition - overscroll +
                Vec2{RubberBand(overscroll.x, size.x), RubberBand(overscroll.y, size.y)});

    const Seconds now = MainLoop::Get().FrameTime();
    samples.push_back({now, unboundedPosition});
    while (samples.size() > 2 && samples[1].time < now - velocityWindow) samples.erase(samples.begin());
    const double time = std::max(1. / 120, (now - samples.front().time).count());
    velocity = (unboundedPosition - samples.front().position) / float(time);
}

void ScrollView::OnDragEnd(PointerEvent& event) {
    if (!isDragged || event.pointer != pointer) return;
    isDragged = false;
    if (MainLoop::Get().FrameTime() - samples.back().time > velocityWindow) velocity = {};
    StartMomentum();
    dragEnded();
}

bool ScrollView::OnWheel(Vec2, float notches) {
    if (!vertical || isDragged) return false;
    const Vec2 to = ContentPosition() - Vec2{0, notches * unitsPerNotch};
    SetContentPosition(to - OverscrollAt(to));
    return true;
}

void ScrollView::StartMomentum() {
    const Vec2 from = ContentPosition(), overscroll = OverscrollAt(from);
    const float speed = velocity.Length();
    Vec2 to = from - overscroll;
    Seconds time = reboundTime;
    if (overscroll == Vec2()) {
        // The animation below starts at three times its average speed. Dividing by 3 makes it start with `velocity`.
        to = from + velocity * float(momentumTime.count() / 3);
        to -= OverscrollAt(to);
        time = speed > 0 ? Seconds((to - from).Length() * 3 / speed) : Seconds(0);
    }
    if (to == from) return velocity = {}, void();

    const auto move = [this](Vec2 position) {
        const bool isTouched = std::ranges::any_of(Input::Get().Touches(), [this](const Touch& touch) {
            const auto* event = Input::Get().LastEvent(touch.pointer);
            return touch.phase == Touch::Began && event->under && event->under->IsWithin(*node);
        });
        if (isTouched || ContentPosition() != lastPosition) return StopMovement();
        if (position == lastPosition) return;
        const double frameSeconds = MainLoop::Get().FrameDelta().count();
        if (frameSeconds > 0) velocity = (position - lastPosition) / float(frameSeconds);
        MoveContent(position);
    };
    momentum = TweenValue(*this, [this] { return ContentPosition(); }, move, to, {time, Ease::OutCubic});
    momentum.OnComplete([this] { velocity = {}; });
}

} // namespace platform
