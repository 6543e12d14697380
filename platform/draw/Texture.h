#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"
#include "platform/scene/Arrangers.h"

#include <filesystem>

namespace platform {

/// A picture: a bitmap, or a vector drawing that is rasterised at each size in which it is shown. One pixel of a
/// bitmap, or one unit of a drawing, is one unit of a layout.
class Texture {
public:
    explicit Texture(std::shared_ptr<Bitmap> pixels);
    Texture(int width, int height, const Colour& colour);
    ~Texture();

    /// Loads an SVG, PNG or JPEG.
    static std::expected<std::shared_ptr<Texture>, std::string> Load(const std::filesystem::path& file);
    static std::expected<std::shared_ptr<Texture>, std::string> FromSvg(std::string text);

    Vec2 Size() const { return size; }
    /// Returns the picture as a bitmap. An SVG is drawn at the given scale. While a RasterBudget limits the time, the
    /// bitmap may have another scale or be empty.
    std::shared_ptr<const Bitmap> At(float pixelsPerUnit, bool grey = false) const;
    /// The pixels, to read or change. Null for an SVG drawing.
    const std::shared_ptr<Bitmap>& Pixels() const { return pixels; }
    /// Widths of the edges that keep their size when the picture is stretched.
    const Padding& Borders() const { return borders; }
    /// How far the picture extends beyond its box, for example with a shadow. An SVG file sets this with the attribute
    /// data-overhang="left,right,top,bottom".
    const Padding& Overhang() const { return overhang; }

private:
    struct Drawing;
    struct CachedBitmap {
        float scale;
        bool grey;
        std::uint64_t revision;
        std::shared_ptr<const Bitmap> bitmap;
    };
    Texture();
    std::expected<void, std::string> ReadEdges(const std::string& svg);

    Vec2 size;
    Padding borders, overhang;
    std::shared_ptr<Bitmap> pixels;
    std::unique_ptr<Drawing> drawing;
    mutable std::vector<CachedBitmap> cachedBitmaps; // most recently used first
};

/// Reads a texture from a layout, which contains the name of the picture. An unknown name gives a grey placeholder.
bool ReadValue(std::string_view name, std::shared_ptr<const Texture>& texture);

/// A part of a texture. Its borders keep their width when it is stretched.
struct Sprite {
    std::shared_ptr<const Texture> texture;
    Rect source; // in units of the texture, from its upper left
    Padding borders, overhang;

    Sprite() = default;
    /// Creates a sprite that shows the whole texture.
    explicit Sprite(std::shared_ptr<const Texture> whole);
    /// Finds the picture that a layout refers to by `name`. Returns a grey placeholder for an unknown name, and an
    /// empty sprite for an empty name.
    static std::optional<Sprite> Parse(std::string_view name);
    explicit operator bool() const { return texture != nullptr; }
    /// Returns the size without the overhang, which is the part outside the picture's box, such as a shadow.
    Vec2 Size() const {
        return {source.width - overhang.left - overhang.right, source.height - overhang.top - overhang.bottom};
    }
    bool IsSliced() const { return borders != Padding(); }
    bool operator==(const Sprite&) const = default;
};

} // namespace platform
