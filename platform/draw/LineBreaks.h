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
    /// Reads the possible line breaks of `layout`. Removes its maximum width, so that each paragraph becomes one line.
    /// `fontSize` is in Pango units.
    LineBreaks(PangoLayout* layout, int fontSize);

    struct Lines {
        int count = 0;
        // Whether a word is wider than a line, so that it must be broken between two letters. `count` is too low then,
        // because it does not include the additional lines.
        bool breaksWords = false;
        bool areWordsWhole = true; // no line ends within a word, except at a hyphen
    };
    /// Computes how the text wraps. `relativeWidth` is the width of a line, as a multiple of the font size.
    Lines Wrap(float relativeWidth) const;

private:
    /// The text up to the next possible line break.
    struct Piece {
        int width = 0, space = 0; // `space`: width of the white space after the piece; ignored at the end of a line
        int hyphen = 0;           // width of the hyphen that is drawn if the line ends after this piece
        bool splitsWord = false, endsParagraph = false;
    };
    std::vector<Piece> pieces;
    int fontSize;
};

} // namespace platform
