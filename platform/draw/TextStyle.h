#pragma once

#include "platform/core/Colour.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class TextAlign { Left, Centre, Right };
enum class VerticalAlign { Top, Middle, Bottom };

/// An effect for letters: a gradient from the top of each line to its bottom, and an outline.
struct FontLook {
    std::vector<Colour> colours;
    Colour edge = transparent;
    float edgeWidth = 0; // as a share of the font size

    /// Returns the effect with this name from the style file; none if the name is unknown.
    static std::optional<FontLook> Parse(std::string_view name);
    bool IsPlain() const { return colours.empty() && edgeWidth <= 0; }
    bool operator==(const FontLook&) const = default;
};

/// The font, size and alignment of a text. Sizes are in layout units.
struct TextStyle {
    std::string font = "Lato";
    int weight = 700; // 400 is regular, 900 the heaviest
    bool italic = false;
    float size = 48;
    /// If above 0, a text that does not fit is shrunk, but not below this size.
    float smallest = 0;
    float lineHeight = 1; // as a multiple of the font's default line height
    bool wrap = true;
    TextAlign align = TextAlign::Centre;
    VerticalAlign place = VerticalAlign::Middle;
    Colour colour = Colour::FromBytes(0x22, 0x30, 0x4A);
    FontLook look;

    /// Returns the text style with this name from the style file; none if the name is unknown.
    static std::optional<TextStyle> Parse(std::string_view name);
    bool operator==(const TextStyle&) const = default;
};

} // namespace platform
