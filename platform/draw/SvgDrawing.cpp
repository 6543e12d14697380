#include "platform/draw/SvgDrawing.h"

#include "platform/core/Log.h"

#include <librsvg/rsvg.h>

namespace platform {
SvgDrawing::~SvgDrawing() { g_clear_object(&handle); }

std::expected<void, std::string> SvgDrawing::Parse() {
    GError* error = nullptr;
    handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(source.data()), source.size(), &error);
    source = {};
    if (handle) return {};
    std::string message = error ? error->message : "unreadable";
    g_clear_error(&error);
    while (message.ends_with('\n')) message.pop_back();
    return std::unexpected(message);
}

Vec2 SvgDrawing::Size() const {
    double width = 0, height = 0;
    if (rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height)) return {float(width), float(height)};
    gboolean hasWidth, hasHeight, hasBox;
    RsvgLength w, h;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(handle, &hasWidth, &w, &hasHeight, &h, &hasBox, &box);
    return {float(box.width), float(box.height)};
}

std::shared_ptr<Bitmap> SvgDrawing::Rasterise(Vec2 size, float scale) {
    auto bitmap = std::make_shared<Bitmap>(std::lround(size.x * scale), std::lround(size.y * scale));
    const std::lock_guard lock(mutex);
    if (!handle)
        if (const auto read = Parse(); !read) {
            logger.Error("A picture cannot be drawn: {}", read.error());
            return bitmap;
        }
    bitmap->Draw([&](cairo_surface_t* surface) {
        cairo_t* cairo = cairo_create(surface);
        cairo_scale(cairo, bitmap->Width() / double(size.x), bitmap->Height() / double(size.y));
        const RsvgRectangle whole{0, 0, double(size.x), double(size.y)};
        rsvg_handle_render_document(handle, cairo, &whole, nullptr);
        cairo_destroy(cairo);
    });
    return bitmap;
}

} // namespace platform
