#include "platform/draw/Bitmap.h"

#include <cairo.h>
#include <SDL_image.h>

namespace platform {
namespace {

constexpr size_t maxEncodedBytes = 32 << 20;
constexpr int maxSide = 8192;
constexpr long maxPixels = 32 << 20;

struct Header {
    const char* type;
    int width = 0, height = 0;
    int orientation = 0; // EXIF orientation, see ApplyOrientation
};

int BigEndian(std::span<const char> bytes, size_t at, int count) {
    int value = 0;
    for (int i = 0; i < count; ++i) value = value << 8 | static_cast<unsigned char>(bytes[at + i]);
    return value;
}

/// Whether a PNG is safe to decode. The decoder may loop for ever on a truncated file, and may need 8 MB for each
/// compressed text in a file.
bool IsSafePng(std::span<const char> bytes) {
    constexpr int maxTextChunks = 8;
    int textChunks = 0;
    for (size_t at = 8; at + 12 <= bytes.size();) {
        const size_t length = std::uint32_t(BigEndian(bytes, at, 4));
        const std::string_view kind(bytes.data() + at + 4, 4);
        if (length > bytes.size() - at - 12 || textChunks > maxTextChunks) return false;
        if (kind == "IEND") return true;
        textChunks += kind == "zTXt" || kind == "iTXt";
        at += 12 + length;
    }
    return false;
}

/// Reads the EXIF orientation, 1 to 8; 0 if there is none.
int ReadOrientation(std::string_view exif) {
    if (!exif.starts_with(std::string_view("Exif\0\0", 6))) return 0;
    exif.remove_prefix(6);
    const bool isLittleEndian = exif.starts_with("II");
    const auto readNumber = [&](size_t at, size_t count) {
        size_t value = 0;
        for (size_t i = 0; i < count && at + i < exif.size(); ++i)
            value |= size_t(static_cast<unsigned char>(exif[at + i])) << 8 * (isLittleEndian ? i : count - 1 - i);
        return value;
    };
    const size_t directory = readNumber(4, 4), count = readNumber(directory, 2);
    for (size_t at = directory + 2; at < std::min(directory + 2 + 12 * count, exif.size()); at += 12)
        if (readNumber(at, 2) == 0x112) return int(readNumber(at + 8, 2));
    return 0;
}

/// Rotates or mirrors the picture as its EXIF orientation requires, so that it is upright.
std::shared_ptr<Bitmap> ApplyOrientation(const Bitmap& stored, int orientation) {
    const int width = stored.Width(), height = stored.Height();
    const bool isTransposed = orientation >= 5,
               isFlippedX = orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8,
               isFlippedY = orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
    auto upright = std::make_shared<Bitmap>(isTransposed ? height : width, isTransposed ? width : height);
    const auto target = upright->Edit();
    auto pixel = stored.Pixels().begin();
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const size_t x = isFlippedX ? width - 1 - column : column, y = isFlippedY ? height - 1 - row : row;
            target[isTransposed ? x * height + y : y * width + x] = *pixel++;
        }
    return upright;
}

/// Reads the size and orientation of a JPEG. Stops at the end marker, since phones append whole videos to a picture.
std::optional<Header> ReadJpegHeader(std::span<const char> bytes) {
    // A small file with very many empty scans could keep the decoder busy for long.
    constexpr int maxScans = 100;
    std::optional<Header> header;
    int scans = 0, orientation = 0;
    for (size_t at = 2; at + 9 < bytes.size();) {
        const int marker = BigEndian(bytes, at, 2);
        const bool isFrameHeader =
            marker >= 0xffc0 && marker <= 0xffcf && marker != 0xffc4 && marker != 0xffc8 && marker != 0xffcc;
        if (marker == 0xffd9) break;
        if (marker == 0xffff) {
            ++at;
        } else if (marker < 0xffc0 || (marker >= 0xffd0 && marker <= 0xffd7)) {
            // These two bytes do not start a segment. They are valid only within the data of a scan.
            if (scans == 0) return std::nullopt;
            ++at;
        } else {
            if (isFrameHeader && header) return std::nullopt;
            if (isFrameHeader) header = {"JPG", BigEndian(bytes, at + 7, 2), BigEndian(bytes, at + 5, 2)};
            if (marker == 0xffda && ++scans > maxScans) return std::nullopt;
            const size_t length = BigEndian(bytes, at + 2, 2);
            if (marker == 0xffe1 && !orientation)
                orientation = ReadOrientation(std::string_view(bytes).substr(at + 4, length));
            at += 2 + length;
        }
    }
    if (header) header->orientation = orientation;
    return header;
}

/// Reads the format and the size of a picture without decoding it. The size must be checked first, since a few bytes
/// can claim to be a picture of many gigabytes.
std::optional<Header> ReadHeader(std::span<const char> bytes) {
    const std::string_view text(bytes.data(), bytes.size());
    if (text.starts_with("\x89PNG\r\n\x1a\n") && bytes.size() >= 24 && text.substr(12, 4) == "IHDR" && IsSafePng(bytes))
        return Header{"PNG", BigEndian(bytes, 16, 4), BigEndian(bytes, 20, 4)};
    return text.starts_with("\xff\xd8\xff") ? ReadJpegHeader(bytes) : std::nullopt;
}

std::uint32_t Premultiplied(std::uint32_t pixel) {
    const std::uint32_t a = pixel >> 24;
    if (a == 255) return pixel;
    const auto multiplied = [&](int shift) { return ((pixel >> shift & 255) * a + 127) / 255 << shift; };
    return a << 24 | multiplied(16) | multiplied(8) | multiplied(0);
}

} // namespace

std::uint32_t ToPixel(const Colour& colour) {
    const auto byte = [&](float channel) {
        return static_cast<std::uint32_t>(std::lround(std::clamp(channel, 0.f, 1.f) * 255));
    };
    return Premultiplied(byte(colour.a) << 24 | byte(colour.r) << 16 | byte(colour.g) << 8 | byte(colour.b));
}

Bitmap::Bitmap(int width, int height)
    : width(std::clamp(width, 1, maxSide)), height(std::clamp(height, 1, maxSide)),
      pixels(size_t(this->width) * this->height) {}

Colour Bitmap::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return transparent;
    const std::uint32_t pixel = pixels[size_t(y) * width + x];
    const float a = pixel >> 24;
    if (a == 0) return transparent;
    return {(pixel >> 16 & 255) / a, (pixel >> 8 & 255) / a, (pixel & 255) / a, a / 255};
}

void Bitmap::Fill(const Colour& colour) { std::ranges::fill(Edit(), ToPixel(colour)); }

void Bitmap::SurfaceDeleter::operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }

std::unique_ptr<cairo_surface_t, Bitmap::SurfaceDeleter> Bitmap::EditSurface() {
    return std::unique_ptr<cairo_surface_t, SurfaceDeleter>(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(Edit().data()), CAIRO_FORMAT_ARGB32, width, height, width * 4));
}

std::shared_ptr<Bitmap> Bitmap::Grey() const {
    auto grey = std::make_shared<Bitmap>(width, height);
    std::ranges::transform(pixels, grey->Edit().begin(), [](std::uint32_t pixel) {
        const std::uint32_t light =
            ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 151 + (pixel & 255) * 28) >> 8; // perceived brightness
        return (pixel & 0xff000000) | light * 0x010101;
    });
    return grey;
}

std::string Bitmap::ToPng() const {
    std::string png;
    auto* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(pixels.data())),
                                            CAIRO_FORMAT_ARGB32, width, height, width * 4);
    cairo_surface_write_to_png_stream(
        surface,
        [](void* to, const unsigned char* data, unsigned length) {
            static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
            return CAIRO_STATUS_SUCCESS;
        },
        &png);
    cairo_surface_destroy(surface);
    return png;
}

std::expected<std::shared_ptr<Bitmap>, std::string> Bitmap::Decode(std::span<const char> bytes, int longestSide) {
    if (bytes.size() > maxEncodedBytes) return std::unexpected("larger than 32 MB");
    const auto header = ReadHeader(bytes);
    if (!header) return std::unexpected("neither a complete PNG nor a JPEG");
    if (header->width < 1 || header->height < 1 || header->width > longestSide || header->height > longestSide ||
        long(header->width) * header->height > maxPixels)
        return std::unexpected(fmt::format("{} x {} pixels are out of bounds", header->width, header->height));

    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface decoded(IMG_LoadTyped_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, header->type),
                          &SDL_FreeSurface);
    if (!decoded) return std::unexpected(IMG_GetError());
    if (decoded->w != header->width || decoded->h != header->height)
        return std::unexpected("the header and the decoded image differ in size");
    const Surface argb(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_ARGB8888, 0), &SDL_FreeSurface);
    if (!argb) return std::unexpected(SDL_GetError());

    auto bitmap = std::make_shared<Bitmap>(argb->w, argb->h);
    auto target = bitmap->Edit().begin();
    for (int y = 0; y < argb->h; ++y) {
        const auto* row =
            reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(argb->pixels) + y * argb->pitch);
        target = std::transform(row, row + argb->w, target, Premultiplied);
    }
    return header->orientation > 1 && header->orientation <= 8 ? ApplyOrientation(*bitmap, header->orientation)
                                                               : bitmap;
}

} // namespace platform
