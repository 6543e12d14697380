#include "platform/draw/Text.h"

#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace platform {

void Text::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&Text::text, &Text::style, &Text::font, &Text::look, &Text::fontSize, &Text::smallest, &Text::weight,
               &Text::wrap, &Text::align, &Text::place>();
}

const TextStyle& Text::GetStyle() const {
    const auto applyAttribute = [](auto& attribute, auto& value) {
        if (attribute) value = *std::exchange(attribute, std::nullopt);
    };
    applyAttribute(font, style.font);
    applyAttribute(look, style.look);
    applyAttribute(fontSize, style.size);
    applyAttribute(smallest, style.smallest);
    applyAttribute(weight, style.weight);
    applyAttribute(wrap, style.wrap);
    applyAttribute(align, style.align);
    applyAttribute(place, style.place);
    return style;
}

TextStyle& Text::EditStyle() {
    GetStyle();
    layout.reset();
    node->RequestLayout();
    return style;
}

void Text::SetText(std::string value) {
    if (value == text) return;
    EditStyle();
    text = std::move(value);
}

void Text::SetStyle(const TextStyle& value) {
    EditStyle() = value;
    ResetColour();
}

void Text::SetFont(const std::string& family) { EditStyle().font = family; }
void Text::SetLook(const FontLook& value) { EditStyle().look = value; }
void Text::SetFontSize(float size) { EditStyle().size = size; }
void Text::SetSmallest(float size) { EditStyle().smallest = size; }
void Text::SetAlign(TextAlign value) { EditStyle().align = value; }

const TextLayout& Text::LayoutIn(Vec2 availableSize) const {
    const Colour colour = GetColour().WithOpacity(1);
    if (!layout || layoutSize.x != availableSize.x || layoutSize.y != availableSize.y || layoutColour != colour ||
        layoutFontsRevision != FontsRevision()) {
        TextStyle coloured = GetStyle();
        coloured.colour = colour;
        layout = TextLayout::Make(text, coloured, availableSize);
        layoutSize = availableSize;
        layoutColour = colour;
        layoutFontsRevision = FontsRevision();
    }
    return *layout;
}

const TextLayout& Text::Layout() const { return LayoutIn(node->Size()); }
float Text::HeightAt(float width) const { return TextLayout::Height(text, GetStyle(), width); }

std::string_view Text::LinkAt(Vec2 local) const {
    const Rect bounds = node->LocalRect();
    return LayoutIn(bounds.Size()).LinkAt({local.x - bounds.x, bounds.Top() - local.y});
}

bool Text::GetSizeHint(Axis axis, SizeHint& hint) {
    if (axis == Axis::Horizontal)
        hint.preferred = std::ceil(TextLayout::Make(text, GetStyle(), {0, 0})->Size().x);
    else
        hint.preferred = std::ceil(HeightAt(GetStyle().wrap ? node->Size().x : 0));
    return true;
}

void Text::Paint(Painter& painter, const Rect& bounds) {
    if (text.empty()) return;
    const TextLayout::Raster& raster = LayoutIn(bounds.Size()).RasterAt(painter.PixelsPerUnit());
    if (!raster.bitmap) return;
    const Colour colour = GetColour(), tint = raster.takesColour ? colour : white.WithOpacity(colour.a);
    if (HasMovingLetters()) return PaintLetters(painter, bounds, raster, tint);
    painter.AddRectangle(
        raster.bitmap,
        {bounds.x + raster.bounds.x, bounds.Top() - raster.bounds.Top(), raster.bounds.width, raster.bounds.height},
        tint);
}

/// Cuts the drawn text into its letters, and draws each letter with an offset, size and opacity of its own.
void Text::PaintLetters(Painter& painter, const Rect& bounds, const TextLayout::Raster& raster,
                        const Colour& tint) const {
    const TextLayout& textLayout = LayoutIn(bounds.Size());
    const auto lines = textLayout.Lines();
    const Rect& textBounds = raster.bounds;
    int letterIndex = 0;
    for (const TextLayout::Character& character : textLayout.Characters()) {
        const LetterPose pose = PoseOf(letterIndex++);
        const auto line = size_t(character.line);
        // The drawn text can extend above the first line and below the last line. The letters of these two lines
        // include the parts outside.
        const float top = line == 0 ? textBounds.y : lines[line].bounds.y;
        const float bottom = line + 1 == lines.size() ? textBounds.Top() : lines[line + 1].bounds.y;
        const Rect letterBounds = Rect{character.x, top, character.width, bottom - top}.Intersection(textBounds);
        if (letterBounds.IsEmpty() || pose.opacity <= 0) continue;
        const Vec2 size = letterBounds.Size() * pose.scale;
        const Vec2 centre =
            Vec2{bounds.x + letterBounds.Centre().x, bounds.Top() - letterBounds.Centre().y} + pose.offset;
        painter.AddRectangle(raster.bitmap, {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y},
                             tint.WithOpacity(tint.a * pose.opacity),
                             {(letterBounds.x - textBounds.x) / textBounds.width,
                              (letterBounds.y - textBounds.y) / textBounds.height,
                              letterBounds.width / textBounds.width, letterBounds.height / textBounds.height});
    }
}

} // namespace platform
