#pragma once

#include "platform/core/Colour.h"

#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// A text and the formatting that its tags define. Supports the tags <b>, <i>, <color=red>, <color=#22B8A6>, <size=40>,
/// <size=80%> and <link=id>.
struct Markup {
    enum Kind { Bold, Italic, Tint, Size, Link };
    struct Span {
        Kind kind;
        size_t begin, end; // in bytes of the text
        Colour colour;
        float size = 0; // in layout units
        std::string link;
    };

    std::string text;
    std::vector<Span> spans;

    /// Parses a text with tags. Sizes in percent are relative to `fontSize`.
    static Markup Parse(std::string_view source, float fontSize);
    bool HasColours() const;

    /// Escapes text that players have written, so that tags in it are displayed as typed. Escaping a text twice has no
    /// further effect.
    static std::string Escape(std::string_view text);
};

} // namespace platform
