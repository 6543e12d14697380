#pragma once

#include "platform/core/Geometry.h"

#include <vector>

namespace platform {

/// A path through points, followed at constant speed.
class Path {
public:
    enum class Shape { Straight, Curved };

    explicit Path(std::vector<Vec2> points, Shape shape = Shape::Curved);

    float Length() const { return lengths.back(); }
    Vec2 At(double share) const;

private:
    std::vector<Vec2> sampledPoints; // sampled densely enough to be joined by straight lines
    std::vector<float> lengths;      // distance from the start to each sampled point
};

} // namespace platform
