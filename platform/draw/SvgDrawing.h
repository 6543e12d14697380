#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"

#include <mutex>

typedef struct _RsvgHandle RsvgHandle;

namespace platform {

/// Understood only when it is first drawn: a screen names many pictures that it does not show at once.
class SvgDrawing {
public:
    explicit SvgDrawing(std::string svg) : source(std::move(svg)) {}
    SvgDrawing(const SvgDrawing&) = delete;
    ~SvgDrawing();

    std::expected<void, std::string> Read();
    /// Once it is read.
    Vec2 Size() const;
    /// Up to each edge: a narrow picture must not shrink because its width was rounded down. From any thread.
    std::shared_ptr<Bitmap> DrawAt(Vec2 size, float scale);

private:
    std::mutex mutex; // one thread draws it at a time
    std::string source;
    RsvgHandle* handle = nullptr;
};

} // namespace platform
