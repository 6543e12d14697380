#pragma once

#include "platform/core/MainLoop.h"
#include "platform/draw/Graphic.h"

#include <deque>

namespace platform {

/// A ribbon that a moving node leaves behind, narrower and fainter towards its end.
class Trail : public Graphic {
public:
    static void Describe(Description& d);

    float width = 60;  ///< width at the node, in units
    float time = .25f; ///< how long each point of the trail stays visible, in seconds

private:
    struct Point {
        Seconds time;
        Vec3 world;
    };
    void OnLateFrame() override;
    void OnDisabled() override { points.clear(); }
    void Paint(Painter& painter, const Rect& bounds) override;

    std::deque<Point> points; // the oldest first
};

} // namespace platform
