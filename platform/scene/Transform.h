#pragma once

#include "platform/core/Geometry.h"

#include <array>
#include <optional>

namespace platform {

/// A position or rotation in space. Drawing ignores z, so a Vec3 converts implicitly to a Vec2 and back.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 flat) : x(flat.x), y(flat.y) {}
    constexpr operator Vec2() const { return {x, y}; }

    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Equal within 0.00001.
    bool operator==(Vec3 o) const { return (*this - o).LengthSquared() < 1e-10f; }
};

/// Converts points from a node's own space to another space. Holds the directions of the node's three axes, and its
/// origin, in that other space.
struct Transform {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    /// Returns the transform that first scales, then rotates, then moves. `rotation` contains angles in degrees, which
    /// are applied about z, then x, then y.
    static Transform Of(Vec3 position, Vec3 rotation, Vec3 scale);

    Vec3 operator()(Vec3 point) const { return x * point.x + y * point.y + z * point.z + origin; }
    /// Returns the transform that applies `inner` first, then this one.
    Transform operator*(const Transform& inner) const;
    /// Returns the inverse transform; none if an axis is scaled to 0.
    std::optional<Transform> Inverse() const;
    Vec3 Rotation() const;
    Vec3 Scale() const;
};

/// Bottom left, top left, top right, bottom right.
using Corners = std::array<Vec3, 4>;

} // namespace platform
