#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Markup.h"
#include "platform/draw/TextStyle.h"

typedef struct _PangoLayout PangoLayout;

namespace platform {

/// A text laid out in lines. All positions are measured from the upper left corner of the available area, in layout
/// units; y grows downwards.
class TextLayout {
public:
    struct Line {
        Rect bounds;
        float baseline;
        int firstCharacter, characterCount;
    };
    struct Character {
        char32_t code; // a soft hyphen appears as '-' where a line breaks at it, and is left out elsewhere
        float x, width, baseline;
        int line, word;
    };
    struct Word {
        int firstCharacter, characterCount;
    };
    /// The rasterised text; white if `takesColour`, so that the caller can tint it.
    struct Raster {
        std::shared_ptr<const Bitmap> bitmap; // null if nothing is visible
        Rect bounds;
        bool takesColour;
    };

    /// Lays out the text, or returns a cached layout. With a width of 0, lines never wrap. The height matters only for
    /// texts that may shrink and for those that are aligned to the middle or the bottom.
    static std::shared_ptr<const TextLayout> Make(const std::string& text, const TextStyle& style, Vec2 availableSize);
    /// Returns the height that the text takes at this width.
    static float Height(const std::string& text, const TextStyle& style, float width);
    ~TextLayout();

    Vec2 Size() const { return size; }
    /// Returns the font size. It is smaller than in the style if the text was shrunk to fit.
    float FontSize() const { return fontSize; }
    std::span<const Line> Lines() const { return GetDetails().lines; }
    std::span<const Character> Characters() const { return GetDetails().characters; }
    /// Returns the parts of the text between spaces.
    std::span<const Word> Words() const { return GetDetails().words; }
    /// Returns the id of the link at that point; empty for none.
    std::string_view LinkAt(Vec2 point) const;
    /// Rasterises the text; the latest sizes are cached.
    const Raster& RasterAt(float pixelsPerUnit) const;

private:
    struct Details {
        std::vector<Line> lines;
        std::vector<Character> characters;
        std::vector<Word> words;
    };
    TextLayout(const std::string& text, const TextStyle& style, Vec2 availableSize);
    /// Returns the length of a Pango unit in layout units.
    float UnitsPerPango() const;
    void SetWrapWidth(float width);
    void LayOutText(const std::string& text, float newSize);
    void Measure();
    bool Fits() const;
    void BalanceLines();
    Raster Rasterise(float pixelsPerUnit) const;
    const Details& GetDetails() const;

    TextStyle style;
    Vec2 availableSize;
    Markup markup;
    PangoLayout* layout;
    float fontSize = 0;
    Vec2 size, offset;
    mutable std::optional<Details> details;
    mutable std::list<std::pair<float, Raster>> rasters; // rasters of this text by pixels per unit, the latest first
};

/// Adds a fallback font for letters that a text's own font lacks. Fonts that were added later are tried first.
void AddFallbackFont(const std::string& family);
/// Sets the language of all texts ("ja", "zh-TW"), which selects between regional forms of the same character.
void SetTextLanguage(const std::string& language);
/// Returns a number that changes when existing layouts become outdated, for example because the fonts have changed.
int FontsRevision();

} // namespace platform
