#pragma once

#include <string>
#include <vector>

typedef struct _PangoLayout PangoLayout;

namespace platform {

struct TextStyle;

/// The possible line breaks of a text, and the widths between them. Computes how the text wraps at any width, a hundred
/// times as fast as a new layout.
class LineBreaks {
public:
    /// Returns the line breaks of a text, which must not contain <size> tags.
    static LineBreaks Of(const std::string& text, const TextStyle& style);
    /// Reads the possible breaks of a layout, which it sets to one line per paragraph. `fontSize` is in Pango units.
    LineBreaks(PangoLayout* layout, int fontSize);

    struct Lines {
        int count = 0;
        // Whether a word is wider than a line and must break between any letters; `count` is then too low.
        bool breaksWords = false;
        bool areWordsWhole = true; // no word is split, except at a hyphen
    };
    /// Breaks the text into lines of this width, in multiples of the font size.
    Lines Wrap(float relativeWidth) const;

private:
    /// The text up to the next possible line break.
    struct Piece {
        int width = 0, space = 0; // `space` is the white space after the piece; it counts only if the line goes on
        int hyphen = 0;           // width of the hyphen that appears if the line ends there
        bool splitsWord = false, endsParagraph = false;
    };
    std::vector<Piece> pieces;
    int fontSize;
};

} // namespace platform
