#include "platform/motion/Trail.h"

#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace platform {

void Trail::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&Trail::width, &Trail::time>();
}

void Trail::OnLateFrame() {
    const Seconds now = MainLoop::Get().FrameTime();
    if (points.empty() || !(points.back().world == node->WorldPosition()))
        points.push_back({now, node->WorldPosition()});
    while (!points.empty() && (now - points.front().time).count() > time) points.pop_front();
}

void Trail::Paint(Painter& painter, const Rect&) {
    const auto fromWorld = node->ToWorld().Inverse();
    if (!fromWorld || points.size() < 2) return;
    const Seconds now = MainLoop::Get().FrameTime();
    std::optional<std::array<Vec2, 2>> previousEdges; // the ribbon's edges at the previous point
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 from = (*fromWorld)(points[i - 1].world), to = (*fromWorld)(points[i].world);
        const float length = (to - from).Length();
        if (length < .01f) continue;
        const auto remainingShare = [&](const Point& point) { return 1 - float((now - point.time).count()) / time; };
        const Vec2 side = Vec2{from.y - to.y, to.x - from.x} / length * (width / 2);
        if (!previousEdges)
            previousEdges = {from + side * remainingShare(points[i - 1]), from - side * remainingShare(points[i - 1])};
        const std::array edges{to + side * remainingShare(points[i]), to - side * remainingShare(points[i])};
        const Colour colour = GetColour();
        painter.AddQuad(
            nullptr,
            {{{(*previousEdges)[0], {0, 0}}, {edges[0], {1, 0}}, {edges[1], {1, 1}}, {(*previousEdges)[1], {0, 1}}}},
            colour.WithOpacity(colour.a * std::max(0.f, remainingShare(points[i]))));
        previousEdges = edges;
    }
}

} // namespace platform
