#include "ui/TextureUtils.h"

namespace client {

using platform::Bitmap;
using platform::Colour;

namespace {

/// Returns a pixel. Coordinates beyond the last column and row are clamped.
Colour ClampedPixelAt(const Bitmap& bitmap, int x, int y) {
    return bitmap.At(std::min(x, bitmap.Width() - 1), std::min(y, bitmap.Height() - 1));
}

Colour Mix(const Colour& a, const Colour& b, float fraction) {
    const auto mix = [&](float from, float to) { return from + (to - from) * fraction; };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

Colour InterpolateAt(const Bitmap& source, float x, float y) {
    const int left = int(std::floor(x)), right = int(std::ceil(x));
    const int top = int(std::floor(y)), bottom = int(std::ceil(y));
    return Mix(Mix(ClampedPixelAt(source, left, top), ClampedPixelAt(source, right, top), x - left),
               Mix(ClampedPixelAt(source, left, bottom), ClampedPixelAt(source, right, bottom), x - left), y - top);
}

Colour AverageAround(const Bitmap& source, float x, float y, float halfWidth, float halfHeight) {
    const int left = std::max(0, int(std::floor(x - halfWidth)));
    const int right = std::min(source.Width(), int(std::ceil(x + halfWidth)));
    const int top = std::max(0, int(std::floor(y - halfHeight)));
    const int bottom = std::min(source.Height(), int(std::ceil(y + halfHeight)));
    Colour sum{0, 0, 0, 0};
    for (int row = top; row < bottom; ++row)
        for (int column = left; column < right; ++column) {
            const Colour pixel = source.At(column, row);
            sum = {sum.r + pixel.r, sum.g + pixel.g, sum.b + pixel.b, sum.a + pixel.a};
        }
    const float count = float(std::max(1, (right - left) * (bottom - top)));
    return {sum.r / count, sum.g / count, sum.b / count, sum.a / count};
}

} // namespace

void FillTextureWithColor(platform::Texture& texture, const Colour& colour) { texture.Pixels()->Fill(colour); }

std::shared_ptr<platform::Texture> ResizeTexture(const platform::Texture& texture, ImageFilterMode filterMode,
                                                 float scale) {
    const Bitmap& source = *texture.Pixels();
    const int width = std::max(1, int(std::nearbyint(source.Width() * scale)));
    const int height = std::max(1, int(std::nearbyint(source.Height() * scale)));
    const float perColumn = float(source.Width()) / width, perRow = float(source.Height()) / height;

    const auto result = std::make_shared<Bitmap>(width, height);
    const auto pixels = result->Edit();
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const float x = column * perColumn, y = row * perRow;
            const Colour colour = filterMode == ImageFilterMode::Nearest
                                      ? ClampedPixelAt(source, int(std::nearbyint(x)), int(std::nearbyint(y)))
                                  : filterMode == ImageFilterMode::Bilinear
                                      ? InterpolateAt(source, x, y)
                                      : AverageAround(source, x, y, perColumn / 2, perRow / 2);
            pixels[row * width + column] = platform::ToPixel(colour);
        }
    return std::make_shared<platform::Texture>(result);
}

std::shared_ptr<platform::Texture> CutToCircle(const platform::Texture& texture) {
    const auto source = texture.At(1);
    const int size = std::min(source->Width(), source->Height());
    const int left = (source->Width() - size) / 2, top = (source->Height() - size) / 2;
    const float radius = size / 2.f;

    const auto result = std::make_shared<Bitmap>(size, size);
    const auto pixels = result->Edit();
    for (int row = 0; row < size; ++row)
        for (int column = 0; column < size; ++column) {
            const float fromCentre = std::hypot(column + .5f - radius, row + .5f - radius);
            Colour colour = source->At(left + column, top + row);
            colour.a *= std::clamp(radius - fromCentre + .5f, 0.f, 1.f); // makes the edge of the circle smooth
            pixels[row * size + column] = platform::ToPixel(colour);
        }
    return std::make_shared<platform::Texture>(result);
}

} // namespace client
