#include "ui/widgets/ZoomView.h"

#include "platform/scene/Engine.h"

namespace client {

using platform::Vec2;

void ZoomView::Describe(platform::Description& d) { d.Bind<&ZoomView::content>(); }

float ZoomView::Zoom() const { return content->Scale().x; }

Vec2 ZoomView::ToFrame(Vec2 screenPoint) const {
    const auto fromWorld = node->ToWorld().Inverse();
    return fromWorld ? Vec2((*fromWorld)(platform::Engine::Get().ScreenToWorld(screenPoint))) : Vec2();
}

Vec2 ZoomView::Clamp(Vec2 position, float zoom) const {
    const Vec2 overflow = (content->Size() * zoom - node->Size()) * .5f;
    const auto clampOffset = [](float value, float maxOffset) {
        return std::clamp(value, -std::max(maxOffset, 0.f), std::max(maxOffset, 0.f));
    };
    return {clampOffset(position.x, overflow.x), clampOffset(position.y, overflow.y)};
}

void ZoomView::Place(Vec2 position, float zoom) {
    const bool isNew = zoom != Zoom();
    content->SetScale(zoom);
    content->SetAnchoredPosition(Clamp(position, zoom));
    if (isNew) changed();
}

void ZoomView::Reset() {
    movement.Stop();
    Place({0, 0}, 1);
}

void ZoomView::ZoomAt(Vec2 screenPoint, float zoom) {
    movement.Stop();
    const Vec2 point = ToFrame(screenPoint), position = content->AnchoredPosition();
    Place(point - (point - position) * (zoom / Zoom()), zoom);
}

void ZoomView::PanBy(Vec2 screenMovement) {
    movement.Stop();
    Place(content->AnchoredPosition() + ToFrame(screenMovement) - ToFrame({0, 0}), Zoom());
}

platform::Task<void> ZoomView::ZoomTo(Vec2 position, float zoom, platform::Timing timing) {
    movement.Stop();
    struct View {
        Vec2 position;
        float zoom;
        View operator+(const View& o) const { return {position + o.position, zoom + o.zoom}; }
        View operator-(const View& o) const { return {position - o.position, zoom - o.zoom}; }
        View operator*(float f) const { return {position * f, zoom * f}; }
    };
    movement = platform::TweenValue(
        *content, [this] { return View{content->AnchoredPosition(), Zoom()}; },
        [this](const View& view) { Place(view.position, view.zoom); }, View{Clamp(position, zoom), zoom}, timing);
    co_await movement;
}

void ZoomView::Reveal(const platform::Node& child, platform::Timing timing) {
    if (!IsZoomedIn()) return;
    const platform::Rect visibleRect = node->LocalRect(), target = node->BoundsOf(child);
    Vec2 position = content->AnchoredPosition();
    const auto offsetToShow = [](float low, float high, float from, float to) {
        return from < low ? low - from : to > high ? high - to : 0;
    };
    position.x += offsetToShow(visibleRect.x, visibleRect.Right(), target.x, target.Right());
    position.y += offsetToShow(visibleRect.y, visibleRect.Top(), target.y, target.Top());
    if (position != content->AnchoredPosition()) WrapErrors(ZoomTo(position, Zoom(), timing));
}

} // namespace client
