#include "platform/draw/Texture.h"

#include "platform/core/Files.h"
#include "platform/draw/RasterBudget.h"
#include "platform/draw/SvgDrawing.h"

namespace platform {
namespace {

// Maximum number of cached bitmaps per texture. The cache may hold more while the oldest bitmap is still in use.
constexpr size_t maxCachedBitmaps = 12;

/// Reads the size of an SVG from its `width` and `height`, without the drawing library. Returns none if one of them is
/// missing or has a unit, as in "10mm".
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

struct Texture::Drawing {
    std::shared_ptr<SvgDrawing> svg;
    // The bitmap that is being drawn in the background. Only one is drawn at a time, since a picture that grows in an
    // animation does not need a bitmap for each size.
    std::future<CachedBitmap> pendingBitmap;

    void RasteriseInBackground(Vec2 size, float scale, bool grey) {
        std::packaged_task<CachedBitmap()> draw([svg = svg, size, scale, grey] {
            const auto bitmap = svg->Rasterise(size, scale);
            return CachedBitmap{scale, grey, 0, grey ? bitmap->Grey() : bitmap};
        });
        pendingBitmap = draw.get_future();
        RasterBudget::RasteriseInBackground(std::move(draw));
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
    const auto failure = [&](const std::string& why) {
        return std::unexpected(fmt::format("{}: {}", file.string(), why));
    };
    if (file.extension() == ".svg") {
        auto texture = FromSvg(std::move(*bytes));
        if (!texture) return failure(texture.error());
        return texture;
    }
    auto bitmap = Bitmap::Decode(*bytes);
    if (!bitmap) return failure(bitmap.error());
    return std::make_shared<Texture>(std::move(*bitmap));
}

std::expected<std::shared_ptr<Texture>, std::string> Texture::FromSvg(std::string text) {
    std::shared_ptr<Texture> texture(new Texture);
    const auto plain = PlainSize(text);
    texture->drawing = std::make_unique<Drawing>(std::make_shared<SvgDrawing>(text));
    if (!plain)
        if (const auto read = texture->drawing->svg->Parse(); !read) return std::unexpected(read.error());
    texture->size = plain ? *plain : texture->drawing->svg->Size();
    const auto [width, height] = texture->size;
    if (!(width >= 1 && height >= 1 && width <= 8192 && height <= 8192)) return std::unexpected("has no valid size");

    if (const auto read = texture->ReadEdges(text); !read) return std::unexpected(read.error());
    return texture;
}

std::expected<void, std::string> Texture::ReadEdges(const std::string& svg) {
    pugi::xml_document xml;
    // The drawing library may accept a file that this parser rejects. The picture then has no borders.
    if (!xml.load_buffer(svg.data(), svg.size())) return {};
    const auto read = [&](const char* name, Padding& edges) -> bool {
        const auto attribute = xml.document_element().attribute(name);
        const auto parsed = Padding::Parse(attribute.value());
        if (parsed) edges = *parsed;
        return !attribute || (parsed && edges.left + edges.right < size.x && edges.top + edges.bottom <= size.y);
    };
    if (!read("data-borders", borders)) return std::unexpected("data-borders do not fit the picture");
    if (!read("data-overhang", overhang)) return std::unexpected("data-overhang does not fit the picture");
    return {};
}

std::shared_ptr<const Bitmap> Texture::At(float pixelsPerUnit, bool grey) const {
    if (pixels && !grey) return pixels;
    const float scale = pixels ? 1 : pixelsPerUnit;
    const std::uint64_t revision = pixels ? pixels->Revision() : 0;
    const auto fits = [&](const CachedBitmap& copy) {
        return copy.grey == grey && copy.revision == revision && std::abs(copy.scale / scale - 1) < .002f;
    };
    const auto found = std::ranges::find_if(cachedBitmaps, fits);
    if (found != cachedBitmaps.end()) {
        if (found != cachedBitmaps.begin()) std::rotate(cachedBitmaps.begin(), found, found + 1);
        return cachedBitmaps.front().bitmap;
    }
    const auto cacheBitmap = [&](CachedBitmap copy) {
        cachedBitmaps.insert(cachedBitmaps.begin(), std::move(copy));
        while (cachedBitmaps.size() > maxCachedBitmaps && cachedBitmaps.back().bitmap.use_count() == 1)
            cachedBitmaps.pop_back();
    };
    if (drawing && RasterBudget::IsLimited()) {
        if (!drawing->pendingBitmap.valid()) drawing->RasteriseInBackground(size, scale, grey);
        if (RasterBudget::WaitForDrawing(drawing->pendingBitmap)) cacheBitmap(drawing->pendingBitmap.get());
        static const auto emptyBitmap = std::make_shared<const Bitmap>(1, 1);
        const auto latest = std::ranges::find(cachedBitmaps, grey, &CachedBitmap::grey);
        return latest != cachedBitmaps.end() ? latest->bitmap : emptyBitmap;
    }
    const auto bitmap = drawing ? drawing->svg->Rasterise(size, scale) : pixels;
    cacheBitmap({scale, grey, revision, grey ? bitmap->Grey() : bitmap});
    return cachedBitmaps.front().bitmap;
}

Sprite::Sprite(std::shared_ptr<const Texture> whole)
    : texture(std::move(whole)), source{0, 0, texture->Size().x, texture->Size().y}, borders(texture->Borders()),
      overhang(texture->Overhang()) {}

} // namespace platform
