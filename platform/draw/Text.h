#pragma once

#include "platform/draw/Graphic.h"
#include "platform/draw/TextLayout.h"

#include <optional>

namespace platform {

/// Shows a text. Lets touches through unless `catchesTouches` is set.
class Text : public Graphic {
public:
    static void Describe(Description&);

    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    /// Sets the whole style at once, including the colour.
    void SetStyle(const TextStyle& value);
    const TextStyle& GetStyle() const;

    void SetFont(const std::string& family);
    void SetLook(const FontLook& look);
    void SetFontSize(float size);
    /// Sets the smallest font size to which a text may shrink if it does not fit its rectangle. If `size` is 0, the
    /// text never shrinks.
    void SetSmallest(float size);
    void SetAlign(TextAlign align);

    /// Returns the layout in the node's current rectangle. Its positions are relative to the upper left corner.
    const TextLayout& Layout() const;
    float HeightAt(float width) const;
    /// Returns the id of the link at a point in the node's space; empty for none.
    std::string_view LinkAt(Vec2 local) const;

protected:
    void Paint(Painter& painter, const Rect& bounds) override;

    /// The look of a letter that is still moving to its place.
    struct LetterPose {
        Vec2 offset;
        float scale = 1, opacity = 1;
    };
    virtual bool HasMovingLetters() const { return false; }
    virtual LetterPose PoseOf(int letterIndex) const { return {}; }

private:
    Colour DefaultColour() const override { return GetStyle().colour; }
    bool GetSizeHint(Axis axis, SizeHint& hint) override;
    TextStyle& EditStyle();
    const TextLayout& LayoutIn(Vec2 availableSize) const;
    void PaintLetters(Painter& painter, const Rect& bounds, const TextLayout::Raster& raster, const Colour& tint) const;

    std::string text;
    mutable TextStyle style;
    // Attributes that a layout file sets in addition to a named style; merged into `style` at the first use.
    mutable std::optional<std::string> font;
    mutable std::optional<FontLook> look;
    mutable std::optional<float> fontSize, smallest;
    mutable std::optional<int> weight;
    mutable std::optional<bool> wrap;
    mutable std::optional<TextAlign> align;
    mutable std::optional<VerticalAlign> place;

    /// The last layout. The fields below hold the values for which it was made.
    mutable std::shared_ptr<const TextLayout> layout;
    mutable Vec2 layoutSize;
    mutable Colour layoutColour;
    mutable int layoutFontsRevision = 0;
};

} // namespace platform
