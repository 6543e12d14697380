#include "platform/scene/Transform.h"

#include <numbers>

namespace platform {

namespace {
constexpr float degree = std::numbers::pi_v<float> / 180;

float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
} // namespace

Transform Transform::Of(Vec3 position, Vec3 rotation, Vec3 scale) {
    if (rotation.x == 0 && rotation.y == 0 && rotation.z == 0)
        return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    const float sx = std::sin(rotation.x * degree), cx = std::cos(rotation.x * degree);
    const float sy = std::sin(rotation.y * degree), cy = std::cos(rotation.y * degree);
    const float sz = std::sin(rotation.z * degree), cz = std::cos(rotation.z * degree);
    // Rotates about z, then x, then y. These are the columns of Ry * Rx * Rz.
    return {Vec3{cy * cz + sy * sx * sz, cx * sz, -sy * cz + cy * sx * sz} * scale.x,
            Vec3{-cy * sz + sy * sx * cz, cx * cz, sy * sz + cy * sx * cz} * scale.y,
            Vec3{sy * cx, -sx, cy * cx} * scale.z, position};
}

Transform Transform::operator*(const Transform& inner) const {
    const auto turn = [this](Vec3 v) { return x * v.x + y * v.y + z * v.z; };
    return {turn(inner.x), turn(inner.y), turn(inner.z), (*this)(inner.origin)};
}

std::optional<Transform> Transform::Inverse() const {
    const Vec3 yz = Cross(y, z), zx = Cross(z, x), xy = Cross(x, y);
    const float volume = Dot(x, yz);
    if (std::abs(volume) < 1e-20f) return std::nullopt;
    const float f = 1 / volume;
    Transform inverse{Vec3{yz.x, zx.x, xy.x} * f, Vec3{yz.y, zx.y, xy.y} * f, Vec3{yz.z, zx.z, xy.z} * f, {}};
    inverse.origin = inverse(origin) * -1;
    return inverse;
}

Vec3 Transform::Scale() const {
    const float mirrored = Dot(x, Cross(y, z)) < 0 ? -1.f : 1.f;
    return {x.Length() * mirrored, y.Length(), z.Length()};
}

Vec3 Transform::Rotation() const {
    const Vec3 scale = Scale();
    if (scale.x == 0 || scale.y == 0 || scale.z == 0) return {};
    const Vec3 right = x * (1 / scale.x), up = y * (1 / scale.y), ahead = z * (1 / scale.z);
    const float tilt = std::asin(std::clamp(-ahead.y, -1.f, 1.f));
    if (std::abs(ahead.y) > 0.99999f) // gimbal lock: the other two rotations have the same axis, so one is enough
        return Vec3{tilt, std::atan2(-right.z, right.x), 0} * (1 / degree);
    return Vec3{tilt, std::atan2(ahead.x, ahead.z), std::atan2(right.y, up.y)} * (1 / degree);
}

} // namespace platform
