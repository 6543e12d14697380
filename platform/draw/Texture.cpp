#include "platform/draw/Texture.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/draw/DrawingTime.h"

#include <librsvg/rsvg.h>

namespace platform {
namespace {

const Log log("platform.Texture");
constexpr size_t copiesKept = 12; // a screen may show one picture in many sizes

/// Of a whole SVG that gives it in pixels.
std::optional<Vec2> PlainSize(const std::string& svg) {
    pugi::xml_document xml;
    if (!xml.load_buffer(svg.data(), svg.size()) || xml.document_element().name() != std::string_view("svg")) return {};
    Vec2 size;
    for (const auto& [name, length] : {std::pair("width", &size.x), {"height", &size.y}}) {
        const std::string_view value = xml.document_element().attribute(name).value();
        const auto read = std::from_chars(value.data(), value.data() + value.size(), *length);
        if (value.empty() || read.ec != std::errc() || read.ptr != value.data() + value.size()) return {};
    }
    return size;
}

} // namespace

/// Understood only when it is first drawn: a screen names many pictures that it does not show at once.
struct Texture::Drawing {
    std::string source;
    RsvgHandle* handle = nullptr;

    explicit Drawing(std::string svg) : source(std::move(svg)) {}
    Drawing(const Drawing&) = delete;
    ~Drawing() { g_clear_object(&handle); }

    std::expected<void, std::string> Read() {
        GError* error = nullptr;
        handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(source.data()), source.size(), &error);
        source = {};
        if (handle) return {};
        std::string why = error ? error->message : "unreadable";
        g_clear_error(&error);
        while (why.ends_with('\n')) why.pop_back();
        return std::unexpected(why);
    }

    Vec2 Size() const {
        double width = 0, height = 0;
        if (rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height)) return {float(width), float(height)};
        gboolean hasWidth, hasHeight, hasBox;
        RsvgLength w, h;
        RsvgRectangle box{};
        rsvg_handle_get_intrinsic_dimensions(handle, &hasWidth, &w, &hasHeight, &h, &hasBox, &box);
        return {float(box.width), float(box.height)};
    }

    /// Up to each edge: a narrow picture must not shrink because its width was rounded down.
    std::shared_ptr<Bitmap> DrawAt(Vec2 size, float scale) {
        auto bitmap = std::make_shared<Bitmap>(std::lround(size.x * scale), std::lround(size.y * scale));
        if (!handle)
            if (const auto read = Read(); !read) {
                log.Error("A picture cannot be drawn: {}", read.error());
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
};

Texture::Texture() = default;
Texture::~Texture() = default;
Texture::Texture(std::shared_ptr<Bitmap> pixels)
    : size{float(pixels->Width()), float(pixels->Height())}, pixels(std::move(pixels)) {}
Texture::Texture(int width, int height, const Colour& colour) : Texture(std::make_shared<Bitmap>(width, height)) {
    pixels->Fill(colour);
}

std::expected<std::shared_ptr<Texture>, std::string> Texture::Load(const std::filesystem::path& file) {
    auto bytes = ReadFile(file);
    if (!bytes) return std::unexpected(bytes.error());
    const auto inFile = [&](const std::string& why) {
        return std::unexpected(fmt::format("{}: {}", file.string(), why));
    };
    if (file.extension() == ".svg") {
        auto texture = FromSvg(std::move(*bytes));
        if (!texture) return inFile(texture.error());
        return texture;
    }
    auto bitmap = Bitmap::Decode(*bytes);
    if (!bitmap) return inFile(bitmap.error());
    return std::make_shared<Texture>(std::move(*bitmap));
}

std::expected<std::shared_ptr<Texture>, std::string> Texture::FromSvg(std::string text) {
    std::shared_ptr<Texture> texture(new Texture);
    const auto plain = PlainSize(text);
    texture->drawing = std::make_unique<Drawing>(text);
    if (!plain)
        if (const auto read = texture->drawing->Read(); !read) return std::unexpected(read.error());
    texture->size = plain ? *plain : texture->drawing->Size();
    const auto [width, height] = texture->size;
    if (!(width >= 1 && height >= 1 && width <= 8192 && height <= 8192)) return std::unexpected("has no usable size");

    if (const auto read = texture->ReadEdges(text); !read) return std::unexpected(read.error());
    return texture;
}

std::expected<void, std::string> Texture::ReadEdges(const std::string& svg) {
    pugi::xml_document xml;
    if (!xml.load_buffer(svg.data(), svg.size())) return {}; // what only the drawing library understands has none
    const auto read = [&](const char* name, Padding& edges) -> bool {
        const auto attribute = xml.document_element().attribute(name);
        const auto parsed = Padding::Parse(attribute.value());
        if (parsed) edges = *parsed;
        return !attribute || (parsed && edges.left + edges.right < size.x && edges.top + edges.bottom <= size.y);
    };
    if (!read("data-borders", borders)) return std::unexpected("data-borders are no edges of this picture");
    if (!read("data-overhang", overhang)) return std::unexpected("data-overhang are no edges of this picture");
    return {};
}

std::shared_ptr<const Bitmap> Texture::At(float pixelsPerUnit, bool grey) const {
    if (pixels && !grey) return pixels;
    const float scale = pixels ? 1 : pixelsPerUnit;
    const std::uint64_t revision = pixels ? pixels->Revision() : 0;
    const auto fits = [&](const Copy& copy) {
        return copy.grey == grey && copy.revision == revision && std::abs(copy.scale / scale - 1) < .002f;
    };
    const auto found = std::ranges::find_if(copies, fits);
    if (found != copies.end()) {
        if (found != copies.begin()) std::rotate(copies.begin(), found, found + 1);
        return copies.front().bitmap;
    }
    if (drawing && DrawingTime::IsOver()) {
        static const auto nothingYet = std::make_shared<const Bitmap>(1, 1);
        const auto other = std::ranges::find(copies, grey, &Copy::grey);
        return other != copies.end() ? other->bitmap : nothingYet;
    }
    const DrawingTime::Use use;
    std::shared_ptr<const Bitmap> bitmap = pixels;
    if (drawing) bitmap = drawing->DrawAt(size, scale);
    if (grey) bitmap = bitmap->Grey();
    copies.insert(copies.begin(), {scale, grey, revision, bitmap});
    if (copies.size() > copiesKept) copies.pop_back();
    return bitmap;
}

Sprite::Sprite(std::shared_ptr<const Texture> whole)
    : texture(std::move(whole)), source{0, 0, texture->Size().x, texture->Size().y}, borders(texture->Borders()),
      overhang(texture->Overhang()) {}

} // namespace platform
