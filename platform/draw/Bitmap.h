#pragma once

#include "platform/core/Colour.h"

#include <cstdint>
#include <expected>
#include <memory>
#include <span>
#include <string>

typedef struct _cairo_surface cairo_surface_t;

namespace platform {

/// Pixels in memory, the top row first: 0xAARRGGBB, premultiplied.
class Bitmap {
public:
    /// Creates a fully transparent bitmap.
    Bitmap(int width, int height);
    Bitmap(const Bitmap&) = delete;
    Bitmap& operator=(const Bitmap&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    std::span<const std::uint32_t> Pixels() const { return pixels; }
    /// Returns the pixels for writing; renderers upload them again with the next draw.
    std::span<std::uint32_t> Edit() {
        ++revision;
        return pixels;
    }
    std::uint64_t Revision() const { return revision; }

    Colour At(int x, int y) const;
    void Fill(const Colour& colour);
    /// Draws with Cairo onto the pixels.
    template <class F> void Draw(F&& draw) {
        const auto surface = EditSurface();
        draw(surface.get());
    }
    std::shared_ptr<Bitmap> Grey() const;
    std::string ToPng() const;

    /// Decodes a PNG or JPEG; rejects broken, unknown and unreasonably large data.
    static std::expected<std::shared_ptr<Bitmap>, std::string> Decode(std::span<const char> bytes,
                                                                      int longestSide = 8192);

private:
    struct SurfaceDeleter {
        void operator()(cairo_surface_t* surface) const;
    };
    std::unique_ptr<cairo_surface_t, SurfaceDeleter> EditSurface();

    int width, height;
    std::vector<std::uint32_t> pixels;
    std::uint64_t revision = 0;
};

std::uint32_t ToPixel(const Colour& colour);

} // namespace platform
