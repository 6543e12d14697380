#pragma once

#include "platform/draw/Graphic.h"
#include "platform/draw/TextLayout.h"

#include <optional>

namespace platform {

/// Shows a text. Lets touches through unless told to catch them.
class Text : public Graphic {
public:
    static void Describe(Description&);

    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    /// All of the look at once, colour included.
    void SetStyle(const TextStyle& value);
    const TextStyle& GetStyle() const;

    void SetFont(const std::string& family);
    void SetLook(const FontLook& look);
    void SetFontSize(float size);
    /// Shrinks what does not fit its rectangle, down to this size; 0 for never.
    void SetSmallest(float size);
    void SetAlign(TextAlign align);

    /// The text as it is set in the node's present rectangle; places count from its upper left.
    const TextLayout& Layout() const;
    float HeightAt(float width) const;
    /// The id of the link at a point of the node's own space, or nothing.
    std::string_view LinkAt(Vec2 local) const;

protected:
    void Paint(Painter& painter, const Rect& place) override;

    /// How a letter looks that is still on its way to its place.
    struct LetterPose {
        Vec2 offset;
        float scale = 1, opacity = 1;
    };
    virtual bool HasMovingLetters() const { return false; }
    virtual LetterPose PoseOf(int letter) const { return {}; }

private:
    Colour OwnColour() const override { return GetStyle().colour; }
    bool Wish(Axis axis, SizeWish& wish) override;
    TextStyle& Change();
    const TextLayout& LayoutIn(Vec2 room) const;
    void PaintLetters(Painter& painter, const Rect& place, const TextLayout::Drawn& drawn, const Colour& tint) const;

    std::string text;
    mutable TextStyle style;
    // What a layout asks for besides a named style; taken over into it at the first use.
    mutable std::optional<std::string> font;
    mutable std::optional<FontLook> look;
    mutable std::optional<float> fontSize, smallest;
    mutable std::optional<int> weight;
    mutable std::optional<bool> wrap;
    mutable std::optional<TextAlign> align;
    mutable std::optional<TextPlace> place;

    mutable std::shared_ptr<const TextLayout> layout; // the last one, and what it was made for
    mutable Vec2 layoutRoom;
    mutable Colour layoutColour;
    mutable int layoutFonts = 0;
};

} // namespace platform
