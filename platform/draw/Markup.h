#pragma once

#include "platform/core/Colour.h"

#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// A text with its tags taken out. Known are <b>, <i>, <color=red>, <color=#22B8A6>, <size=40>, <size=80%> and
/// <link=id>; a tag may stay open to the end. Everything else stays in the text as it is.
struct Markup {
    enum Kind { Bold, Italic, Tint, Size, Link };
    struct Span {
        Kind kind;
        size_t begin, end; // in bytes of the text
        Colour colour;
        float size = 0; // in units
        std::string link;
    };

    std::string text;
    std::vector<Span> spans;

    /// The font size is what percentages refer to.
    static Markup Parse(std::string_view source, float fontSize);
    bool HasColours() const;

    /// Text that was written by somebody else, to stand among markup: it is shown as it was typed. An escaped text
    /// stays as it is.
    static std::string Escape(std::string_view text);
};

} // namespace platform
