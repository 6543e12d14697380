#include "platform/draw/Renderer.h"

#include "platform/core/Log.h"

#include <SDL.h>

namespace platform {
namespace {

constexpr int drawsBetweenSweeps = 120;
constexpr float maxBlurStrength = 15;

/// Returns the pixels with straight instead of premultiplied alpha. Transparent pixels get the colour of a neighbour,
/// because scaled pictures would otherwise have a dark rim.
std::vector<std::uint32_t> Unpremultiplied(const Bitmap& bitmap) {
    std::vector<std::uint32_t> result(bitmap.Pixels().begin(), bitmap.Pixels().end());
    std::uint32_t lastColour = 0xffffff;
    for (std::uint32_t& pixel : result) {
        const std::uint32_t a = pixel >> 24;
        if (a == 0) {
            pixel = lastColour;
            continue;
        }
        if (a < 255) {
            const auto unpremultiplied = [&](int shift) {
                return std::min(255u, ((pixel >> shift & 255) * 255 + a / 2) / a) << shift;
            };
            pixel = a << 24 | unpremultiplied(16) | unpremultiplied(8) | unpremultiplied(0);
        }
        lastColour = pixel & 0xffffff;
    }
    constexpr std::uint32_t maxFaintAlpha = 40, minAlphaDifference = 64;
    const size_t width = size_t(bitmap.Width());
    for (size_t i = 0; i < result.size(); ++i) {
        const std::uint32_t a = result[i] >> 24;
        if (a >= maxFaintAlpha) continue;
        std::uint32_t strongestNeighbour = 0;
        if (i % width > 0) strongestNeighbour = std::max(strongestNeighbour, result[i - 1]);
        if ((i + 1) % width > 0) strongestNeighbour = std::max(strongestNeighbour, result[i + 1]);
        if (i >= width) strongestNeighbour = std::max(strongestNeighbour, result[i - width]);
        if (i + width < result.size()) strongestNeighbour = std::max(strongestNeighbour, result[i + width]);
        if (strongestNeighbour >> 24 >= a + minAlphaDifference) result[i] = a << 24 | (strongestNeighbour & 0xffffff);
    }
    return result;
}

SDL_Color ToSdl(const Colour& colour) {
    const auto byte = [](float channel) { return static_cast<Uint8>(std::clamp(channel, 0.f, 1.f) * 255 + .5f); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

SDL_Texture* MakeTarget(SDL_Renderer* renderer, int width, int height) {
    SDL_Texture* target = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                                            std::max(1, width), std::max(1, height));
    SDL_SetTextureScaleMode(target, SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(target, SDL_BLENDMODE_NONE);
    return target;
}

bool IsTurned(const Quad& quad) {
    for (size_t i = 0; i < quad.corners.size(); ++i) {
        const Vec2 edge = quad.corners[(i + 1) % quad.corners.size()].position - quad.corners[i].position;
        if (std::abs(edge.x) > .01f && std::abs(edge.y) > .01f) return true;
    }
    return false;
}

/// Cuts a quad into `parts` columns and rows. SDL's software renderer would lose parts of large pictures, because its
/// calculations overflow 32 bits.
std::vector<Quad> Split(const Quad& quad, int parts) {
    const auto vertexAt = [&](int column, int row) {
        const auto mix = [](const Vertex& a, const Vertex& b, float share) {
            return Vertex{a.position + (b.position - a.position) * share, a.texture + (b.texture - a.texture) * share};
        };
        const float x = float(column) / float(parts), y = float(row) / float(parts);
        return mix(mix(quad.corners[0], quad.corners[1], x), mix(quad.corners[3], quad.corners[2], x), y);
    };
    std::vector<Quad> result(size_t(parts) * parts, quad);
    for (int row = 0; row < parts; ++row)
        for (int column = 0; column < parts; ++column)
            result[size_t(row) * parts + column].corners = {vertexAt(column, row), vertexAt(column + 1, row),
                                                            vertexAt(column + 1, row + 1), vertexAt(column, row + 1)};
    return result;
}

/// Returns the bounds of a quad in whole pixels.
Rect PixelBounds(const Quad& quad) {
    const auto [left, right] = std::ranges::minmax(quad.corners, {}, [](const Vertex& v) { return v.position.x; });
    const auto [top, bottom] = std::ranges::minmax(quad.corners, {}, [](const Vertex& v) { return v.position.y; });
    const Vec2 from{std::floor(left.position.x), std::floor(top.position.y)};
    return {from.x, from.y, std::ceil(right.position.x) - from.x, std::ceil(bottom.position.y) - from.y};
}

Rect UnionOf(const Rect& a, const Rect& b) {
    const float left = std::min(a.x, b.x), top = std::min(a.y, b.y);
    return {left, top, std::max(a.Right(), b.Right()) - left, std::max(a.Top(), b.Top()) - top};
}

/// Copies a part of a texture to another texture, with a slight blur. The blur is needed because the smoothing of SDL
/// is not the same in all renderers.
void CopySmoothed(SDL_Renderer* renderer, SDL_Texture* from, const SDL_Rect& source, SDL_Texture* to) {
    SDL_SetRenderTarget(renderer, to);
    constexpr SDL_Point shifts[] = {{0, 0}, {1, 1}, {1, 0}, {0, 1}};
    for (int i = 0; i < 4; ++i) {
        const SDL_Rect shifted{source.x + shifts[i].x, source.y + shifts[i].y, source.w - shifts[i].x,
                               source.h - shifts[i].y};
        SDL_SetTextureBlendMode(from, i == 0 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        SDL_SetTextureAlphaMod(from, 255 / (i + 1));
        SDL_RenderCopy(renderer, from, &shifted, nullptr);
    }
    SDL_SetTextureBlendMode(from, SDL_BLENDMODE_NONE);
    SDL_SetTextureAlphaMod(from, 255);
}

} // namespace

Renderer::Renderer(SDL_Window* window) : renderer(SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC)) {
    if (!renderer) throw std::runtime_error(fmt::format("cannot create a renderer for the window: {}", SDL_GetError()));
    SDL_RendererInfo info;
    isSoftware = SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

Renderer::Renderer(int width, int height)
    : surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888)),
      renderer(surface ? SDL_CreateSoftwareRenderer(surface) : nullptr) {
    if (!renderer) throw std::runtime_error(fmt::format("cannot create a software renderer: {}", SDL_GetError()));
}

Renderer::~Renderer() {
    SDL_DestroyRenderer(renderer); // also destroys its textures
    if (surface) SDL_FreeSurface(surface);
}

Vec2 Renderer::Size() const {
    int width, height;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    return {float(width), float(height)};
}

void Renderer::Draw(const DrawList& list) {
    SDL_RenderSetViewport(renderer, nullptr);
    SDL_RenderSetClipRect(renderer, nullptr);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    const Vec2 margin = (Size() - Vec2{float(list.width), float(list.height)}) / 2;
    const SDL_Rect pictureArea{int(margin.x), int(margin.y), list.width, list.height};
    SDL_Texture* offscreen = list.blurs.empty() ? nullptr : MakeTarget(renderer, list.width, list.height);
    if (offscreen) {
        SDL_SetRenderTarget(renderer, offscreen);
        SDL_RenderClear(renderer);
    } else {
        SDL_RenderSetViewport(renderer, &pictureArea);
    }

    size_t drawnQuads = 0;
    for (const Blur& blur : list.blurs) {
        DrawQuads(std::span(list.quads).subspan(drawnQuads, blur.before - drawnQuads), list);
        drawnQuads = blur.before;
        DrawBlur(blur, offscreen);
    }
    DrawQuads(std::span(list.quads).subspan(drawnQuads), list);
    SDL_RenderSetClipRect(renderer, nullptr);

    if (offscreen) {
        SDL_SetRenderTarget(renderer, nullptr);
        SDL_RenderCopy(renderer, offscreen, nullptr, &pictureArea);
        SDL_DestroyTexture(offscreen);
    }
    SDL_RenderPresent(renderer);
    DropUnused(list);
}

void Renderer::DrawQuads(std::span<const Quad> quads, const DrawList& list) {
    const auto setClip = [&](int clip) {
        if (clip < 0) {
            SDL_RenderSetClipRect(renderer, nullptr);
            return;
        }
        const Rect& area = list.clips[clip];
        const int left = std::lround(area.x), top = std::lround(area.y);
        const SDL_Rect rect{left, top, int(std::lround(area.Right())) - left, int(std::lround(area.Top())) - top};
        SDL_RenderSetClipRect(renderer, &rect);
    };
    const auto needsAntialiasing = [this](const Quad& quad) { return surface && IsTurned(quad); };
    int clip = -1;
    setClip(clip);
    for (size_t i = 0; i < quads.size();) {
        const Quad& first = quads[i];
        if (first.clip != clip) setClip(clip = first.clip);
        if (needsAntialiasing(first)) {
            const size_t from = i;
            Rect area = PixelBounds(first); // bounds of this quad and of the following quads that overlap it
            for (; i < quads.size() && quads[i].clip == clip && needsAntialiasing(quads[i]); ++i) {
                const Rect next = PixelBounds(quads[i]);
                if (area.Intersection(next).IsEmpty()) break;
                area = UnionOf(area, next);
            }
            DrawAntialiased(quads.subspan(from, i - from),
                            area.Intersection({0, 0, float(list.width), float(list.height)}));
            setClip(clip);
            continue;
        }
        vertices.clear();
        for (; i < quads.size() && quads[i].bitmap == first.bitmap && quads[i].clip == clip &&
               !needsAntialiasing(quads[i]);
             ++i)
            AddVertices(quads[i], {}, 1);
        DrawVertices(first.bitmap ? TextureOf(first.bitmap) : nullptr);
    }
}

void Renderer::AddVertices(const Quad& quad, Vec2 origin, float scale) {
    const SDL_Color colour = ToSdl(quad.colour);
    // Shifts the texture by 1 % of a bitmap pixel. The software renderer rounds coordinates down, so a rounding error
    // could otherwise select the wrong row.
    constexpr float texelFraction = .01f;
    const Vec2 textureOffset =
        quad.bitmap ? Vec2{texelFraction / quad.bitmap->Width(), texelFraction / quad.bitmap->Height()} : Vec2{};
    const bool isRounded = isSoftware && !IsTurned(quad);
    for (const Vertex& corner : quad.corners) {
        Vec2 position = (corner.position - origin) * scale;
        const Vec2 texture = corner.texture + textureOffset;
        if (isRounded) position = {std::round(position.x), std::round(position.y)};
        vertices.push_back({{position.x, position.y}, colour, {std::min(texture.x, 1.f), std::min(texture.y, 1.f)}});
    }
}

/// Draws quads with smooth edges: draws them enlarged on a transparent texture, then scales that texture down.
/// Otherwise the software renderer would draw rotated quads with jagged edges.
void Renderer::DrawAntialiased(std::span<const Quad> quads, const Rect& area) {
    constexpr float maxPixels = 8 << 20;
    const int width = int(area.width), height = int(area.height);
    if (width < 1 || height < 1) return;
    const int supersampling = std::clamp(int(std::sqrt(maxPixels / area.width / area.height)), 1, 4);

    SDL_Texture* const target = SDL_GetRenderTarget(renderer);
    SDL_Texture* const supersampled = MakeTarget(renderer, width * supersampling, height * supersampling);
    SDL_SetRenderTarget(renderer, supersampled);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    for (const Quad& quad : quads) {
        vertices.clear();
        const Rect quadBounds = PixelBounds(quad);
        constexpr float maxPartSize = 512;
        const int parts =
            std::max(1, int(std::ceil(std::max(quadBounds.width, quadBounds.height) * supersampling / maxPartSize)));
        for (const Quad& part : Split(quad, parts)) AddVertices(part, area.Position(), float(supersampling));
        DrawVertices(quad.bitmap ? TextureOf(quad.bitmap) : nullptr);
    }
    std::vector<std::uint32_t> pixels(size_t(width) * supersampling * height * supersampling);
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), width * supersampling * 4);
    SDL_SetRenderTarget(renderer, target);
    SDL_DestroyTexture(supersampled);

    const auto result = std::make_shared<Bitmap>(width, height);
    const auto means = result->Edit();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::array<std::uint32_t, 4> sums{};
            for (int row = 0; row < supersampling; ++row)
                for (int column = 0; column < supersampling; ++column) {
                    const std::uint32_t pixel = pixels[(size_t(y) * supersampling + row) * width * supersampling +
                                                       size_t(x) * supersampling + column];
                    for (int channel = 0; channel < 4; ++channel) sums[channel] += pixel >> channel * 8 & 255;
                }
            std::uint32_t mean = 0;
            for (int channel = 0; channel < 4; ++channel)
                mean |= sums[channel] / (supersampling * supersampling) << channel * 8;
            means[size_t(y) * width + x] = mean;
        }
    const SDL_Rect targetArea{int(area.x), int(area.y), width, height};
    SDL_Texture* const texture = TextureOf(result);
    SDL_RenderCopy(renderer, texture, nullptr, &targetArea);
    SDL_DestroyTexture(texture);
    uploads.erase(result.get());
}

void Renderer::DrawVertices(SDL_Texture* texture) {
    const size_t quads = vertices.size() / 4;
    for (int quad = int(indices.size() / 6); quad < int(quads); ++quad)
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
    SDL_RenderGeometry(renderer, texture, vertices.data(), int(vertices.size()), indices.data(), int(quads * 6));
}

SDL_Texture* Renderer::TextureOf(const std::shared_ptr<const Bitmap>& bitmap) {
    Upload& upload = uploads[bitmap.get()];
    const bool isSame = !upload.bitmap.owner_before(bitmap) && !bitmap.owner_before(upload.bitmap);
    if (isSame && upload.revision == bitmap->Revision()) return upload.texture;
    if (!isSame) {
        if (upload.texture) SDL_DestroyTexture(upload.texture);
        upload.texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                           bitmap->Width(), bitmap->Height());
        if (!upload.texture)
            logger.Error("A picture of {} x {} cannot be drawn: {}", bitmap->Width(), bitmap->Height(), SDL_GetError());
        SDL_SetTextureBlendMode(upload.texture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(upload.texture, SDL_ScaleModeLinear);
    }
    upload.bitmap = bitmap;
    upload.revision = bitmap->Revision();
    if (!upload.texture) return nullptr;
    const auto pixels = bitmap->Pixels();
    const bool isOpaque = std::ranges::all_of(pixels, [](std::uint32_t pixel) { return pixel >> 24 == 255; });
    const std::vector<std::uint32_t> unpremultiplied =
        isOpaque ? std::vector<std::uint32_t>() : Unpremultiplied(*bitmap);
    SDL_UpdateTexture(upload.texture, nullptr, isOpaque ? pixels.data() : unpremultiplied.data(), bitmap->Width() * 4);
    return upload.texture;
}

/// Blurs by halving the picture several times and enlarging it the same way.
void Renderer::DrawBlur(const Blur& blur, SDL_Texture* offscreen) {
    SDL_Texture*& copy = blurredCopies[blur.owner];
    const SDL_Rect area{int(blur.area.x), int(blur.area.y), int(blur.area.width), int(blur.area.height)};
    SDL_RenderSetClipRect(renderer, nullptr);
    if (!copy || !blur.frozen) {
        if (copy) SDL_DestroyTexture(copy);
        std::vector<SDL_Texture*> steps{offscreen};
        SDL_Rect source = area;
        for (float remainingFactor = 1 + 2 * std::clamp(blur.strength, 0.f, maxBlurStrength); remainingFactor > 1;
             remainingFactor /= 2) {
            const float factor = std::min(remainingFactor, 2.f);
            const int width = std::max(1, int(source.w / factor)), height = std::max(1, int(source.h / factor));
            steps.push_back(MakeTarget(renderer, width, height));
            CopySmoothed(renderer, steps[steps.size() - 2], source, steps.back());
            source = {0, 0, width, height};
        }
        while (steps.size() > 2) {
            SDL_SetRenderTarget(renderer, steps[steps.size() - 2]);
            SDL_RenderCopy(renderer, steps.back(), nullptr, nullptr);
            SDL_DestroyTexture(steps.back());
            steps.pop_back();
        }
        copy = steps.size() == 2 ? steps.back() : nullptr;
        SDL_SetRenderTarget(renderer, offscreen);
    }
    if (copy) SDL_RenderCopy(renderer, copy, nullptr, &area);
}

/// Frees the textures of bitmaps that no longer exist, and the copies of blur panels that are gone.
void Renderer::DropUnused(const DrawList& list) {
    std::erase_if(blurredCopies, [&](const auto& entry) {
        const bool isGone = std::ranges::find(list.blurs, entry.first, &Blur::owner) == list.blurs.end();
        if (isGone && entry.second) SDL_DestroyTexture(entry.second);
        return isGone;
    });
    if (++drawsSinceSweep < drawsBetweenSweeps) return;
    drawsSinceSweep = 0;
    std::erase_if(uploads, [](const auto& entry) {
        const bool isGone = entry.second.bitmap.expired();
        if (isGone && entry.second.texture) SDL_DestroyTexture(entry.second.texture);
        return isGone;
    });
}

std::shared_ptr<Bitmap> Renderer::Picture() const {
    auto picture = std::make_shared<Bitmap>(surface->w, surface->h);
    auto pixels = picture->Edit();
    for (int y = 0; y < surface->h; ++y)
        std::memcpy(&pixels[size_t(y) * surface->w], static_cast<const char*>(surface->pixels) + y * surface->pitch,
                    surface->w * 4);
    for (std::uint32_t& pixel : pixels) pixel |= 0xff000000;
    return picture;
}

} // namespace platform
