#pragma once

#include <algorithm>
#include <cmath>

namespace platform {

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    Vec2 operator/(float f) const { return {x / f, y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Equal within 0.00001.
    bool operator==(Vec2 o) const { return (*this - o).LengthSquared() < 1e-10f; }
};

/// `x` and `y` are the corner with the lowest coordinates. Whether y points up or down depends on where the type is
/// used.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Vec2 Position() const { return {x, y}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
    float Right() const { return x + width; }
    float Top() const { return y + height; }
    bool IsEmpty() const { return width <= 0 || height <= 0; }
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
    Rect Intersection(const Rect& o) const {
        const float left = std::max(x, o.x), low = std::max(y, o.y);
        return {left, low, std::max(0.f, std::min(Right(), o.Right()) - left),
                std::max(0.f, std::min(Top(), o.Top()) - low)};
    }
    bool operator==(const Rect&) const = default;
};

} // namespace platform
