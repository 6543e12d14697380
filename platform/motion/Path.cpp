#include "platform/motion/Path.h"

namespace platform {

namespace {

constexpr int samplesPerSegment = 24;

/// Returns a point on a Catmull-Rom spline: `b` for t = 0, `c` for t = 1.
Vec2 Between(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t) {
    const float t2 = t * t, t3 = t2 * t;
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) * .5f;
}

} // namespace

Path::Path(std::vector<Vec2> points, Shape shape) {
    if (points.empty()) points.emplace_back();
    sampledPoints.push_back(points.front());
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec2 b = points[i], c = points[i + 1];
        const Vec2 a = i > 0 ? points[i - 1] : b * 2 - c;
        const Vec2 d = i + 2 < points.size() ? points[i + 2] : c * 2 - b;
        const int samples = shape == Shape::Curved && points.size() > 2 ? samplesPerSegment : 1;
        for (int s = 1; s < samples; ++s) sampledPoints.push_back(Between(a, b, c, d, float(s) / float(samples)));
        sampledPoints.push_back(c);
    }
    lengths.push_back(0);
    for (size_t i = 1; i < sampledPoints.size(); ++i)
        lengths.push_back(lengths.back() + (sampledPoints[i] - sampledPoints[i - 1]).Length());
}

Vec2 Path::At(double share) const {
    const float distance = float(std::clamp(share, 0., 1.)) * Length();
    const size_t next = size_t(std::ranges::lower_bound(lengths, distance) - lengths.begin());
    if (next == 0) return sampledPoints.front();
    if (next >= sampledPoints.size()) return sampledPoints.back();
    const float segmentLength = lengths[next] - lengths[next - 1];
    return sampledPoints[next - 1] +
           (sampledPoints[next] - sampledPoints[next - 1]) * ((distance - lengths[next - 1]) / segmentLength);
}

} // namespace platform
