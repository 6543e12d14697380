#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Markup.h"
#include "platform/draw/TextStyle.h"

typedef struct _PangoLayout PangoLayout;

namespace platform {

/// A text set in lines. All places are in units from the upper left of its room, y growing downwards.
class TextLayout {
public:
    struct Line {
        Rect place;
        float baseline;
        int firstCharacter, characterCount;
    };
    struct Character {
        char32_t code; // a soft hyphen appears as '-' where a line breaks at it, and else not at all
        float x, width, baseline;
        int line, word;
    };
    struct Word {
        int firstCharacter, characterCount;
    };
    /// The letters as pixels; white where the colour is up to whoever draws them.
    struct Drawn {
        std::shared_ptr<const Bitmap> bitmap; // none when there is nothing to see
        Rect place;
        bool takesColour;
    };

    /// Sets the text, or finds it among those set lately. A width of 0 never breaks a line; the height matters only for
    /// texts that may shrink and for those that stand in the middle or at the bottom.
    static std::shared_ptr<const TextLayout> Make(const std::string& text, const TextStyle& style, Vec2 room);
    /// The height that a text takes at that width.
    static float Height(const std::string& text, const TextStyle& style, float width);
    ~TextLayout();

    Vec2 Size() const { return size; }
    /// After shrinking.
    float FontSize() const { return fontSize; }
    std::span<const Line> Lines() const { return Inspect().lines; }
    std::span<const Character> Characters() const { return Inspect().characters; }
    /// Pieces between spaces.
    std::span<const Word> Words() const { return Inspect().words; }
    /// The id of the link there, or nothing.
    std::string_view LinkAt(Vec2 point) const;
    /// The latest sizes asked for are kept.
    const Drawn& At(float pixelsPerUnit) const;

private:
    struct Details {
        std::vector<Line> lines;
        std::vector<Character> characters;
        std::vector<Word> words;
    };
    TextLayout(const std::string& text, const TextStyle& style, Vec2 room);
    /// How long one of Pango's steps is.
    float UnitsPerPango() const;
    void BreakAt(float width);
    void Set(const std::string& text, float newSize);
    void Measure();
    bool Fits() const;
    void EvenOutLines();
    Drawn DrawAt(float pixelsPerUnit) const;
    const Details& Inspect() const;

    TextStyle style;
    Vec2 room;
    Markup markup;
    PangoLayout* layout;
    float fontSize = 0;
    Vec2 size, offset;
    mutable std::optional<Details> details;
    mutable std::list<std::pair<float, Drawn>> drawn; // by pixels per unit, the latest first
};

/// Fonts that help out where the text's own has no letter. The newest is asked first.
void AddFallbackFont(const std::string& family);
/// The language of all texts ("ja", "zh-TW"): it decides between fonts that write the same character differently.
void SetTextLanguage(const std::string& language);
/// Changes when texts would come out differently.
int FontsRevision();

} // namespace platform
