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

const TextLayout& Text::LayoutIn(Vec2 room) const {
    const Colour colour = GetColour().WithOpacity(1);
    if (!layout || layoutRoom.x != room.x || layoutRoom.y != room.y || layoutColour != colour ||
        layoutFonts != FontsRevision()) {
        TextStyle coloured = GetStyle();
        coloured.colour = colour;
        layout = TextLayout::Make(text, coloured, room);
        layoutRoom = room;
        layoutColour = colour;
        layoutFonts = FontsRevision();
    }
    return *layout;
}

const TextLayout& Text::Layout() const { return LayoutIn(node->Size()); }
float Text::HeightAt(float width) const { return TextLayout::Height(text, GetStyle(), width); }

std::string_view Text::LinkAt(Vec2 local) const {
    const Rect place = node->LocalRect();
    return LayoutIn(place.Size()).LinkAt({local.x - place.x, place.Top() - local.y});
}

bool Text::GetSizeHint(Axis axis, SizeHint& hint) {
    if (axis == Axis::Horizontal)
        hint.preferred = std::ceil(TextLayout::Make(text, GetStyle(), {0, 0})->Size().x);
    else
        hint.preferred = std::ceil(HeightAt(GetStyle().wrap ? node->Size().x : 0));
    return true;
}

void Text::Paint(Painter& painter, const Rect& rectangle) {
    if (text.empty()) return;
    const TextLayout::Raster& raster = LayoutIn(rectangle.Size()).At(painter.PixelsPerUnit());
    if (!raster.bitmap) return;
    const Colour colour = GetColour(), tint = raster.takesColour ? colour : white.WithOpacity(colour.a);
    if (HasMovingLetters()) return PaintLetters(painter, rectangle, raster, tint);
    painter.AddRectangle(
        raster.bitmap,
        {rectangle.x + raster.place.x, rectangle.Top() - raster.place.Top(), raster.place.width, raster.place.height},
        tint);
}

/// Cuts the drawn text into its letters, and draws each in its own pose.
void Text::PaintLetters(Painter& painter, const Rect& rectangle, const TextLayout::Raster& raster,
                        const Colour& tint) const {
    const TextLayout& textLayout = LayoutIn(rectangle.Size());
    const auto lines = textLayout.Lines();
    const Rect& whole = raster.place;
    int letter = 0;
    for (const TextLayout::Character& character : textLayout.Characters()) {
        const LetterPose pose = PoseOf(letter++);
        const auto line = size_t(character.line);
        // What extends above the first line or below the last belongs to that line.
        const float top = line == 0 ? whole.y : lines[line].place.y;
        const float bottom = line + 1 == lines.size() ? whole.Top() : lines[line + 1].place.y;
        const Rect cut = Rect{character.x, top, character.width, bottom - top}.Intersection(whole);
        if (cut.IsEmpty() || pose.opacity <= 0) continue;
        const Vec2 size = cut.Size() * pose.scale;
        const Vec2 centre = Vec2{rectangle.x + cut.Centre().x, rectangle.Top() - cut.Centre().y} + pose.offset;
        painter.AddRectangle(raster.bitmap, {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y},
                             tint.WithOpacity(tint.a * pose.opacity),
                             {(cut.x - whole.x) / whole.width, (cut.y - whole.y) / whole.height,
                              cut.width / whole.width, cut.height / whole.height});
    }
}

} // namespace platform
