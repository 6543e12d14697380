#include "platform/draw/Image.h"

#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace platform {
namespace {

constexpr int maxTiles = 10000;

Rect FitInside(const Rect& place, Vec2 size) {
    if (size.x <= 0 || size.y <= 0) return place;
    const Vec2 fitted = size * std::min(place.width / size.x, place.height / size.y);
    return {place.Centre().x - fitted.x / 2, place.Centre().y - fitted.y / 2, fitted.x, fitted.y};
}

Rect Grow(const Rect& place, const Padding& by, Vec2 scale) {
    return {place.x - by.left * scale.x, place.y - by.bottom * scale.y, place.width + (by.left + by.right) * scale.x,
            place.height + (by.top + by.bottom) * scale.y};
}

/// Widens a part of less than a pixel, such as the middle of a pill, to the whole pixel around its centre: the software
/// renderer samples smaller parts wrongly.
void WidenToPixel(float& from, float& length, int pixels) {
    if (length * float(pixels) >= 1) return;
    from = std::floor((from + length / 2) * float(pixels)) / float(pixels);
    length = 1 / float(pixels);
}

/// Returns the corners of a pie that begins at the top, in shares of its rectangle from the upper left. The centre
/// comes first.
std::vector<Vec2> Pie(float amount, bool clockwise) {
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

Rect Image::PartOf(const Rect& inSprite) const {
    const Vec2 whole = sprite.texture->Size();
    return {(sprite.source.x + inSprite.x) / whole.x, (sprite.source.y + inSprite.y) / whole.y,
            inSprite.width / whole.x, inSprite.height / whole.y};
}

std::shared_ptr<const Bitmap> Image::BitmapFor(const Painter& painter, Vec2 size) const {
    const float stretch = std::max(size.x / sprite.source.width, size.y / sprite.source.height);
    return sprite.texture->At(painter.PixelsPerUnit() * stretch, grey);
}

void Image::Paint(Painter& painter, const Rect& rectangle) {
    if (rectangle.IsEmpty() || fillAmount <= 0 || (sprite && sprite.source.IsEmpty())) return;
    Rect place = keepAspect && sprite ? FitInside(rectangle, sprite.Size()) : rectangle;
    if (!sprite && fillAmount >= 1) return painter.AddRectangle(nullptr, place, GetColour());
    if (fillAmount >= 1 && sprite.IsSliced() && !keepAspect) return PaintSliced(painter, place);
    if (fillAmount >= 1 && tiled) return PaintTiled(painter, place);
    if (sprite) {
        const Vec2 size = sprite.Size();
        place = Grow(place, sprite.overhang, {place.width / size.x, place.height / size.y});
    }
    if (fillAmount < 1) return PaintFilled(painter, place);
    painter.AddRectangle(BitmapFor(painter, place.Size()), place, GetColour(),
                         PartOf({0, 0, sprite.source.width, sprite.source.height}));
}

void Image::PaintSliced(Painter& painter, const Rect& box) const {
    const auto& [left, right, top, bottom] = sprite.borders;
    const Padding& over = sprite.overhang;
    const Vec2 source = sprite.source.Size(), size = sprite.Size();
    const Vec2 edges{left + right - over.left - over.right, top + bottom - over.top - over.bottom};
    // Borders that do not fit the box shrink together. If a sprite has no middle to stretch vertically, as a pill with
    // round ends, its borders also grow with the box.
    const float maxScale = edges.y > size.y - 1 ? box.height / size.y : 1;
    const float scale = std::min({maxScale, box.width / std::max(1.f, edges.x), box.height / std::max(1.f, edges.y)});
    const Rect place = Grow(box, over, {scale, scale});
    const std::array columns{place.x, place.x + left * scale, place.Right() - right * scale, place.Right()};
    const std::array rows{place.Top(), place.Top() - top * scale, place.y + bottom * scale, place.y};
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
            part = PartOf(part);
            if (column == 1) WidenToPixel(part.x, part.width, bitmap->Width());
            if (row == 1) WidenToPixel(part.y, part.height, bitmap->Height());
            painter.AddPiece(bitmap, piece, colour, part);
        }
}

void Image::PaintTiled(Painter& painter, const Rect& place) const {
    const Vec2 size = sprite.Size();
    if (place.width / size.x * place.height / size.y > maxTiles) return;
    const auto bitmap = sprite.texture->At(painter.PixelsPerUnit(), grey);
    const Colour colour = GetColour();
    for (float top = place.Top(); top > place.y; top -= size.y)
        for (float left = place.x; left < place.Right(); left += size.x) {
            const Vec2 part{std::min(size.x, place.Right() - left), std::min(size.y, top - place.y)};
            painter.AddPiece(bitmap, {left, top - part.y, part.x, part.y}, colour, PartOf({0, 0, part.x, part.y}));
        }
}

void Image::PaintFilled(Painter& painter, const Rect& place) const {
    const auto bitmap = sprite ? BitmapFor(painter, place.Size()) : nullptr;
    const Rect part = sprite ? PartOf({0, 0, sprite.source.width, sprite.source.height}) : Rect{0, 0, 1, 1};
    // Converts a point, in shares of the picture from its upper left, to a corner.
    const auto at = [&](Vec2 share) -> Vertex {
        return {{place.x + share.x * place.width, place.Top() - share.y * place.height},
                {part.x + share.x * part.width, part.y + share.y * part.height}};
    };
    const Colour colour = GetColour();
    if (fillDirection == FillDirection::Clockwise || fillDirection == FillDirection::CounterClockwise) {
        const auto pie = Pie(fillAmount, fillDirection == FillDirection::Clockwise);
        for (size_t i = 1; i + 1 < pie.size(); ++i)
            painter.AddCorners(bitmap, {at(pie[0]), at(pie[i]), at(pie[i + 1]), at(pie[i + 1])}, colour);
        return;
    }
    const float left = fillDirection == FillDirection::Left ? 1 - fillAmount : 0,
                right = fillDirection == FillDirection::Right ? fillAmount : 1;
    const float top = fillDirection == FillDirection::Up ? 1 - fillAmount : 0,
                bottom = fillDirection == FillDirection::Down ? fillAmount : 1;
    painter.AddCorners(bitmap, {at({left, top}), at({right, top}), at({right, bottom}), at({left, bottom})}, colour);
}

// --- TextureImage

void TextureImage::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&TextureImage::texture, &TextureImage::partPosition, &TextureImage::partSize>();
}

void TextureImage::Paint(Painter& painter, const Rect& place) {
    if (!texture || place.IsEmpty() || partSize.x <= 0 || partSize.y <= 0) return;
    const Vec2 tile{place.width / partSize.x, place.height / partSize.y}; // the size of one repetition
    const float stretch = std::max(tile.x / texture->Size().x, tile.y / texture->Size().y);
    const auto bitmap = texture->At(painter.PixelsPerUnit() * stretch);
    const Vec2 first{std::floor(partPosition.x), std::floor(partPosition.y)};
    if (partSize.x * partSize.y > maxTiles) return;
    for (float row = first.y; row < partPosition.y + partSize.y; ++row)
        for (float column = first.x; column < partPosition.x + partSize.x; ++column) {
            const Rect shown =
                Rect{column, row, 1, 1}.Intersection({partPosition.x, partPosition.y, partSize.x, partSize.y});
            if (shown.IsEmpty()) continue;
            painter.AddRectangle(bitmap,
                                 {place.x + (shown.x - partPosition.x) * tile.x,
                                  place.y + (shown.y - partPosition.y) * tile.y, shown.width * tile.x,
                                  shown.height * tile.y},
                                 GetColour(), {shown.x - column, 1 - (shown.Top() - row), shown.width, shown.height});
        }
}

// --- BlurPanel

void BlurPanel::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&BlurPanel::strength, &BlurPanel::frozen>();
}

void BlurPanel::Paint(Painter& painter, const Rect& place) {
    if (strength > 0) painter.AddBlur(place, strength, this, frozen);
}

} // namespace platform
