#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

/// Red, green, blue and opacity, each 0 to 1; not premultiplied.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Colour FromBytes(int r, int g, int b, int a = 255) {
        return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
    }
    /// Parses "#22B8A6", "#22B8A680", "#fff", or one of a few names such as "red".
    static std::optional<Colour> Parse(std::string_view text);

    constexpr Colour WithOpacity(float opacity) const { return {r, g, b, opacity}; }
    constexpr Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    /// Returns six upper-case hexadecimal digits, without "#" and without the opacity.
    std::string ToHex() const;
    bool operator==(const Colour&) const = default;
};

inline constexpr Colour white{1, 1, 1, 1}, black{0, 0, 0, 1}, transparent{1, 1, 1, 0};

} // namespace platform
