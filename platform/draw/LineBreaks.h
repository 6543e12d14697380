#pragma once

#include <string>
#include <vector>

typedef struct _PangoLayout PangoLayout;

namespace platform {

struct TextStyle;

/// Where the lines of a text may end, and how wide it is in between. So one knows how it fills lines of any width: to
/// set it anew for each takes a hundred times as long.
class LineBreaks {
public:
    /// For texts without sizes of their own.
    static LineBreaks Of(const std::string& text, const TextStyle& style);
    /// Leaves the text in one line for each paragraph. Its font's size is given in the steps in which Pango counts.
    LineBreaks(PangoLayout* layout, int fontSize);

    struct Lines {
        int count = 0;
        bool isTorn = false;       // somewhere in a word, as it is wider than a line
        bool areWordsWhole = true; // but for those that are parted at a hyphen
    };
    /// The width is a multiple of the font's size.
    Lines Fill(float width) const;

private:
    /// Up to the next place where a line may end.
    struct Piece {
        int width = 0, space = 0; // space: behind it, which counts only when more follows on the line
        int hyphen = 0;           // that appears when the line ends there
        bool partsWord = false, endsParagraph = false;
    };
    std::vector<Piece> pieces;
    int fontSize;
};

} // namespace platform
