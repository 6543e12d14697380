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
    if (places.empty() || !(places.back().world == node->WorldPosition()))
        places.push_back({now, node->WorldPosition()});
    while (!places.empty() && (now - places.front().time).count() > time) places.pop_front();
}

void Trail::Paint(Painter& painter, const Rect&) {
    const auto fromWorld = node->ToWorld().Inverse();
    if (!fromWorld || places.size() < 2) return;
    const Seconds now = MainLoop::Get().FrameTime();
    std::optional<std::array<Vec2, 2>> before; // the ribbon's edges at the previous point
    for (size_t i = 1; i < places.size(); ++i) {
        const Vec2 from = (*fromWorld)(places[i - 1].world), to = (*fromWorld)(places[i].world);
        const float length = (to - from).Length();
        if (length < .01f) continue;
        const auto left = [&](const Place& place) { return 1 - float((now - place.time).count()) / time; };
        const Vec2 side = Vec2{from.y - to.y, to.x - from.x} / length * (width / 2);
        if (!before) before = {from + side * left(places[i - 1]), from - side * left(places[i - 1])};
        const std::array after{to + side * left(places[i]), to - side * left(places[i])};
        const Colour colour = GetColour();
        painter.AddCorners(nullptr,
                           {{{(*before)[0], {0, 0}}, {after[0], {1, 0}}, {after[1], {1, 1}}, {(*before)[1], {0, 1}}}},
                           colour.WithOpacity(colour.a * std::max(0.f, left(places[i]))));
        before = after;
    }
}

} // namespace platform
