#include "platform/draw/Image.h"

#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace platform {
namespace {

constexpr int maxTiles = 10000;

Rect FitInside(const Rect& bounds, Vec2 size) {
    if (size.x <= 0 || size.y <= 0) return bounds;
    const Vec2 fitted = size * std::min(bounds.width / size.x, bounds.height / size.y);
    return {bounds.Centre().x - fitted.x / 2, bounds.Centre().y - fitted.y / 2, fitted.x, fitted.y};
}

Rect Grow(const Rect& rect, const Padding& by, Vec2 scale) {
    return {rect.x - by.left * scale.x, rect.y - by.bottom * scale.y, rect.width + (by.left + by.right) * scale.x,
            rect.height + (by.top + by.bottom) * scale.y};
}

/// Widens a part of a bitmap to a whole pixel, since the software renderer samples smaller parts wrongly.
void WidenToPixel(float& from, float& length, int pixels) {
    if (length * float(pixels) >= 1) return;
    from = std::floor((from + length / 2) * float(pixels)) / float(pixels);
    length = 1 / float(pixels);
}

/// Returns the corners of the area that a clock hand sweeps over in a unit square, beginning at the top. The first
/// corner is the centre.
std::vector<Vec2> PieCorners(float amount, bool clockwise) {
    const auto onEdge = [&](float share) -> Vec2 {
        const float angle = share * 2 * std::numbers::pi_v<float>;
        const Vec2 ray{std::sin(angle), -std::cos(angle)};
        const Vec2 point = ray / (2 * std::max(std::abs(ray.x), std::abs(ray.y)));
        return {.5f + (clockwise ? point.x : -point.x), .5f + point.y};
    };
    std::vector<Vec2> corners{{.5f, .5f}, onEdge(0)};
    for (const float corner : {.125f, .375f, .625f, .875f})
        if (corner < amount) corners.push_back(onEdge(corner));
    corners.push_back(onEdge(amount));
    return corners;
}

} // namespace

void Image::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&Image::sprite, &Image::keepAspect, &Image::tiled, &Image::grey, &Image::fillAmount,
               &Image::fillDirection>();
    d.Optional<&Image::SetNativeSize>();
}

void Image::SetNativeSize() {
    if (sprite) node->SetSize(sprite.Size());
}

bool Image::GetSizeHint(Axis axis, SizeHint& hint) {
    if (!sprite || sprite.IsSliced() || tiled) return false;
    hint.preferred = axis == Axis::Horizontal ? sprite.Size().x : sprite.Size().y;
    return true;
}

Rect Image::ToTextureCoordinates(const Rect& inSprite) const {
    const Vec2 textureSize = sprite.texture->Size();
    return {(sprite.source.x + inSprite.x) / textureSize.x, (sprite.source.y + inSprite.y) / textureSize.y,
            inSprite.width / textureSize.x, inSprite.height / textureSize.y};
}

std::shared_ptr<const Bitmap> Image::BitmapFor(const Painter& painter, Vec2 size) const {
    const float stretch = std::max(size.x / sprite.source.width, size.y / sprite.source.height);
    return sprite.texture->At(painter.PixelsPerUnit() * stretch, grey);
}

void Image::Paint(Painter& painter, const Rect& bounds) {
    if (bounds.IsEmpty() || fillAmount <= 0 || (sprite && sprite.source.IsEmpty())) return;
    Rect target = keepAspect && sprite ? FitInside(bounds, sprite.Size()) : bounds;
    if (!sprite && fillAmount >= 1) return painter.AddRectangle(nullptr, target, GetColour());
    if (fillAmount >= 1 && sprite.IsSliced() && !keepAspect) return PaintSliced(painter, target);
    if (fillAmount >= 1 && tiled) return PaintTiled(painter, target);
    if (sprite) {
        const Vec2 size = sprite.Size();
        target = Grow(target, sprite.overhang, {target.width / size.x, target.height / size.y});
    }
    if (fillAmount < 1) return PaintFilled(painter, target);
    painter.AddRectangle(BitmapFor(painter, target.Size()), target, GetColour(),
                         ToTextureCoordinates({0, 0, sprite.source.width, sprite.source.height}));
}

void Image::PaintSliced(Painter& painter, const Rect& bounds) const {
    const auto& [left, right, top, bottom] = sprite.borders;
    const Padding& overhang = sprite.overhang;
    const Vec2 source = sprite.source.Size(), size = sprite.Size();
    const Vec2 borderSize{left + right - overhang.left - overhang.right, top + bottom - overhang.top - overhang.bottom};
    // Enlarges the borders only if the sprite has nothing between its upper and its lower border.
    const float maxScale = borderSize.y > size.y - 1 ? bounds.height / size.y : 1;
    const float scale =
        std::min({maxScale, bounds.width / std::max(1.f, borderSize.x), bounds.height / std::max(1.f, borderSize.y)});
    const Rect outer = Grow(bounds, overhang, {scale, scale});
    const std::array columns{outer.x, outer.x + left * scale, outer.Right() - right * scale, outer.Right()};
    const std::array rows{outer.Top(), outer.Top() - top * scale, outer.y + bottom * scale, outer.y};
    const std::array sourceColumns{0.f, left, source.x - right, source.x};
    const std::array sourceRows{0.f, top, source.y - bottom, source.y};
    const auto bitmap = sprite.texture->At(painter.PixelsPerUnit() * scale, grey);
    const Colour colour = GetColour();
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Rect piece{columns[column], rows[row + 1], columns[column + 1] - columns[column],
                             rows[row] - rows[row + 1]};
            if (piece.width < .01f || piece.height < .01f) continue;
            Rect part{sourceColumns[column], sourceRows[row], sourceColumns[column + 1] - sourceColumns[column],
                      sourceRows[row + 1] - sourceRows[row]};
            part = ToTextureCoordinates(part);
            if (column == 1) WidenToPixel(part.x, part.width, bitmap->Width());
            if (row == 1) WidenToPixel(part.y, part.height, bitmap->Height());
            painter.AddPiece(bitmap, piece, colour, part);
        }
}

void Image::PaintTiled(Painter& painter, const Rect& bounds) const {
    const Vec2 size = sprite.Size();
    if (bounds.width / size.x * bounds.height / size.y > maxTiles) return;
    const auto bitmap = sprite.texture->At(painter.PixelsPerUnit(), grey);
    const Colour colour = GetColour();
    for (float top = bounds.Top(); top > bounds.y; top -= size.y)
        for (float left = bounds.x; left < bounds.Right(); left += size.x) {
            const Vec2 part{std::min(size.x, bounds.Right() - left), std::min(size.y, top - bounds.y)};
            painter.AddPiece(bitmap, {left, top - part.y, part.x, part.y}, colour,
                             ToTextureCoordinates({0, 0, part.x, part.y}));
        }
}

void Image::PaintFilled(Painter& painter, const Rect& bounds) const {
    const auto bitmap = sprite ? BitmapFor(painter, bounds.Size()) : nullptr;
    const Rect part =
        sprite ? ToTextureCoordinates({0, 0, sprite.source.width, sprite.source.height}) : Rect{0, 0, 1, 1};
    // Returns the vertex for a position in the picture: {0, 0} is the upper left corner, {1, 1} the lower right one.
    const auto cornerAt = [&](Vec2 share) -> Vertex {
        return {{bounds.x + share.x * bounds.width, bounds.Top() - share.y * bounds.height},
                {part.x + share.x * part.width, part.y + share.y * part.height}};
    };
    const Colour colour = GetColour();
    if (fillDirection == FillDirection::Clockwise || fillDirection == FillDirection::CounterClockwise) {
        const auto pie = PieCorners(fillAmount, fillDirection == FillDirection::Clockwise);
        for (size_t i = 1; i + 1 < pie.size(); ++i)
            painter.AddQuad(bitmap, {cornerAt(pie[0]), cornerAt(pie[i]), cornerAt(pie[i + 1]), cornerAt(pie[i + 1])},
                            colour);
        return;
    }
    const float left = fillDirection == FillDirection::Left ? 1 - fillAmount : 0,
                right = fillDirection == FillDirection::Right ? fillAmount : 1;
    const float top = fillDirection == FillDirection::Up ? 1 - fillAmount : 0,
                bottom = fillDirection == FillDirection::Down ? fillAmount : 1;
    painter.AddQuad(
        bitmap, {cornerAt({left, top}), cornerAt({right, top}), cornerAt({right, bottom}), cornerAt({left, bottom})},
        colour);
}

// --- TextureImage

void TextureImage::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&TextureImage::texture, &TextureImage::partPosition, &TextureImage::partSize>();
}

void TextureImage::Paint(Painter& painter, const Rect& bounds) {
    if (!texture || bounds.IsEmpty() || partSize.x <= 0 || partSize.y <= 0) return;
    const Vec2 tile{bounds.width / partSize.x, bounds.height / partSize.y}; // the size of one repetition
    const float stretch = std::max(tile.x / texture->Size().x, tile.y / texture->Size().y);
    const auto bitmap = texture->At(painter.PixelsPerUnit() * stretch);
    const Vec2 firstTile{std::floor(partPosition.x), std::floor(partPosition.y)};
    if (partSize.x * partSize.y > maxTiles) return;
    for (float row = firstTile.y; row < partPosition.y + partSize.y; ++row)
        for (float column = firstTile.x; column < partPosition.x + partSize.x; ++column) {
            const Rect shown =
                Rect{column, row, 1, 1}.Intersection({partPosition.x, partPosition.y, partSize.x, partSize.y});
            if (shown.IsEmpty()) continue;
            painter.AddRectangle(bitmap,
                                 {bounds.x + (shown.x - partPosition.x) * tile.x,
                                  bounds.y + (shown.y - partPosition.y) * tile.y, shown.width * tile.x,
                                  shown.height * tile.y},
                                 GetColour(), {shown.x - column, 1 - (shown.Top() - row), shown.width, shown.height});
        }
}

// --- BlurPanel

void BlurPanel::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&BlurPanel::strength, &BlurPanel::frozen>();
}

void BlurPanel::Paint(Painter& painter, const Rect& bounds) {
    if (strength > 0) painter.AddBlur(bounds, strength, this, frozen);
}

} // namespace platform
