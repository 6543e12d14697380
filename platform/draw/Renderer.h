#pragma once

#include "platform/draw/DrawList.h"

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;
struct SDL_Vertex;
struct SDL_Window;

namespace platform {

/// Draws a DrawList with SDL, into a window or into memory.
class Renderer {
public:
    explicit Renderer(SDL_Window* window);
    Renderer(int width, int height);
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;
    ~Renderer();

    Vec2 Size() const; // in pixels
    /// Draws a new picture, centred on black, and shows it if there is a window.
    void Draw(const DrawList& list);
    /// Returns the last picture. Works only without a window.
    std::shared_ptr<Bitmap> Picture() const;

private:
    struct Upload {
        SDL_Texture* texture = nullptr;
        std::weak_ptr<const Bitmap> bitmap;
        std::uint64_t revision = 0;
    };
    SDL_Texture* TextureOf(const std::shared_ptr<const Bitmap>& bitmap);
    void DrawQuads(std::span<const Quad> quads, const DrawList& list);
    void DrawAntialiased(std::span<const Quad> quads, const Rect& area);
    void AddVertices(const Quad& quad, Vec2 origin, float scale);
    void DrawVertices(SDL_Texture* texture);
    void DrawBlur(const Blur& blur, SDL_Texture* offscreen);
    void DropUnused(const DrawList& list);

    SDL_Surface* surface = nullptr; // the bitmap to draw on if there is no window; otherwise null
    SDL_Renderer* renderer;
    bool isSoftware = true;
    std::unordered_map<const Bitmap*, Upload> uploads;
    std::unordered_map<const void*, SDL_Texture*> blurredCopies; // keyed by the blur panel that shows them
    std::vector<SDL_Vertex> vertices;                            // kept between calls to reuse their memory
    std::vector<int> indices;
    int drawsSinceSweep = 0;
};

} // namespace platform
