#include "platform/draw/Renderer.h"

#include "platform/core/Log.h"

#include <SDL.h>

namespace platform {
namespace {

const Log log("platform.Renderer");
constexpr int drawsBetweenSweeps = 120;
constexpr float strongestBlur = 15;

/// SDL blends colours that are not multiplied by their opacity. A clear pixel takes its neighbour's colour, so that no
/// dark rim appears where a picture is enlarged.
std::vector<std::uint32_t> Straight(const Bitmap& bitmap) {
    std::vector<std::uint32_t> result(bitmap.Pixels().begin(), bitmap.Pixels().end());
    std::uint32_t last = 0xffffff;
    for (std::uint32_t& pixel : result) {
        const std::uint32_t a = pixel >> 24;
        if (a == 0) {
            pixel = last;
            continue;
        }
        if (a < 255) {
            const auto full = [&](int shift) {
                return std::min(255u, ((pixel >> shift & 255) * 255 + a / 2) / a) << shift;
            };
            pixel = a << 24 | full(16) | full(8) | full(0);
        }
        last = pixel & 0xffffff;
    }
    return result;
}

SDL_Color ToSdl(const Colour& colour) {
    const auto byte = [](float share) { return static_cast<Uint8>(std::clamp(share, 0.f, 1.f) * 255 + .5f); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

SDL_Texture* MakeTarget(SDL_Renderer* renderer, int width, int height) {
    SDL_Texture* target = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                                            std::max(1, width), std::max(1, height));
    SDL_SetTextureScaleMode(target, SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(target, SDL_BLENDMODE_NONE);
    return target;
}

/// The mean of each source pixel and its neighbours to the right and below: what a renderer samples by itself differs.
void CopySoftly(SDL_Renderer* renderer, SDL_Texture* from, const SDL_Rect& source, SDL_Texture* to) {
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
    if (!renderer) throw std::runtime_error(fmt::format("no drawing in this window: {}", SDL_GetError()));
}

Renderer::Renderer(int width, int height)
    : surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888)),
      renderer(surface ? SDL_CreateSoftwareRenderer(surface) : nullptr) {
    if (!renderer) throw std::runtime_error(fmt::format("no drawing into memory: {}", SDL_GetError()));
}

Renderer::~Renderer() {
    SDL_DestroyRenderer(renderer); // and all its textures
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
    const SDL_Rect middle{int(margin.x), int(margin.y), list.width, list.height};
    SDL_Texture* whole = list.blurs.empty() ? nullptr : MakeTarget(renderer, list.width, list.height);
    if (whole) {
        SDL_SetRenderTarget(renderer, whole);
        SDL_RenderClear(renderer);
    } else {
        SDL_RenderSetViewport(renderer, &middle);
    }

    size_t drawn = 0;
    for (const Blur& blur : list.blurs) {
        DrawQuads(std::span(list.quads).subspan(drawn, blur.before - drawn), list);
        drawn = blur.before;
        DrawBlur(blur, whole);
    }
    DrawQuads(std::span(list.quads).subspan(drawn), list);
    SDL_RenderSetClipRect(renderer, nullptr);

    if (whole) {
        SDL_SetRenderTarget(renderer, nullptr);
        SDL_RenderCopy(renderer, whole, nullptr, &middle);
        SDL_DestroyTexture(whole);
    }
    SDL_RenderPresent(renderer);
    DropUnused(list);
}

void Renderer::DrawQuads(std::span<const Quad> quads, const DrawList& list) {
    int clip = -1;
    SDL_RenderSetClipRect(renderer, nullptr);
    for (size_t i = 0; i < quads.size();) {
        const Quad& first = quads[i];
        if (first.clip != clip) {
            clip = first.clip;
            if (clip < 0) {
                SDL_RenderSetClipRect(renderer, nullptr);
            } else {
                const Rect& area = list.clips[clip];
                const int left = std::lround(area.x), top = std::lround(area.y);
                const SDL_Rect rect{left, top, int(std::lround(area.Right())) - left,
                                    int(std::lround(area.Top())) - top};
                SDL_RenderSetClipRect(renderer, &rect);
            }
        }
        vertices.clear();
        for (; i < quads.size() && quads[i].bitmap == first.bitmap && quads[i].clip == clip; ++i) {
            const SDL_Color colour = ToSdl(quads[i].colour);
            for (const Vertex& corner : quads[i].corners)
                vertices.push_back({{corner.place.x, corner.place.y}, colour, {corner.texture.x, corner.texture.y}});
        }
        DrawVertices(first.bitmap ? TextureOf(first.bitmap) : nullptr);
    }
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
            log.Error("A picture of {} x {} cannot be drawn: {}", bitmap->Width(), bitmap->Height(), SDL_GetError());
        SDL_SetTextureBlendMode(upload.texture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(upload.texture, SDL_ScaleModeLinear);
    }
    upload.bitmap = bitmap;
    upload.revision = bitmap->Revision();
    if (upload.texture) SDL_UpdateTexture(upload.texture, nullptr, Straight(*bitmap).data(), bitmap->Width() * 4);
    return upload.texture;
}

/// Halves the picture again and again and enlarges it the same way: each step softens it.
void Renderer::DrawBlur(const Blur& blur, SDL_Texture* whole) {
    SDL_Texture*& copy = blurred[blur.owner];
    const SDL_Rect area{int(blur.area.x), int(blur.area.y), int(blur.area.width), int(blur.area.height)};
    SDL_RenderSetClipRect(renderer, nullptr);
    if (!copy || !blur.frozen) {
        if (copy) SDL_DestroyTexture(copy);
        std::vector<SDL_Texture*> steps{whole};
        SDL_Rect source = area;
        for (float left = 1 + 2 * std::clamp(blur.strength, 0.f, strongestBlur); left > 1; left /= 2) {
            const float share = std::min(left, 2.f);
            const int width = std::max(1, int(source.w / share)), height = std::max(1, int(source.h / share));
            steps.push_back(MakeTarget(renderer, width, height));
            CopySoftly(renderer, steps[steps.size() - 2], source, steps.back());
            source = {0, 0, width, height};
        }
        while (steps.size() > 2) {
            SDL_SetRenderTarget(renderer, steps[steps.size() - 2]);
            SDL_RenderCopy(renderer, steps.back(), nullptr, nullptr);
            SDL_DestroyTexture(steps.back());
            steps.pop_back();
        }
        copy = steps.size() == 2 ? steps.back() : nullptr;
        SDL_SetRenderTarget(renderer, whole);
    }
    if (copy) SDL_RenderCopy(renderer, copy, nullptr, &area);
}

/// Textures of pictures that nobody holds any more, and copies of panels that are gone.
void Renderer::DropUnused(const DrawList& list) {
    std::erase_if(blurred, [&](const auto& entry) {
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
