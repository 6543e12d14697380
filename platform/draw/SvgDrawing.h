#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"

#include <mutex>

typedef struct _RsvgHandle RsvgHandle;

namespace platform {

/// An SVG drawing. Rasterise() parses it if Parse() was not called before.
class SvgDrawing {
public:
    explicit SvgDrawing(std::string svg) : source(std::move(svg)) {}
    SvgDrawing(const SvgDrawing&) = delete;
    ~SvgDrawing();

    std::expected<void, std::string> Parse();
    /// Returns the drawing's original size in pixels. Call Parse() first.
    Vec2 Size() const;
    /// Draws into a new bitmap of `size` times `scale` pixels, where `size` is the drawing's original size. May be
    /// called from any thread.
    std::shared_ptr<Bitmap> Rasterise(Vec2 size, float scale);

private:
    std::mutex mutex; // allows only one thread to draw at a time
    std::string source;
    RsvgHandle* handle = nullptr;
};

} // namespace platform
