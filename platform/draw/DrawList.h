#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"

namespace platform {

/// A corner of what is drawn: its place in pixels from the top left, and the share of the bitmap's width and height
/// that belongs there.
struct Vertex {
    Vec2 place, texture;
    bool operator==(const Vertex&) const = default;
};

/// One piece of a picture, drawn flat. A triangle names a corner twice.
struct Quad {
    std::shared_ptr<const Bitmap> bitmap; // none: plain colour
    std::array<Vertex, 4> corners;        // round the edge
    Colour colour;                        // multiplied with the bitmap's
    int clip = -1;                        // in DrawList::clips
    std::uint64_t revision = 0;           // of the bitmap's pixels
    bool operator==(const Quad&) const = default;
};

/// Blurs what the quads before it have drawn.
struct Blur {
    size_t before = 0; // this quad
    float strength = 0;
    Rect area;                   // in pixels
    const void* owner = nullptr; // whose copy it is
    bool frozen = false;         // show the owner's last copy instead of a new one
    bool operator==(const Blur&) const = default;
};

/// All that is on screen, from back to front.
struct DrawList {
    int width = 0, height = 0; // of the picture, in pixels
    std::vector<Quad> quads;
    std::vector<Rect> clips;
    std::vector<Blur> blurs; // in order

    bool operator==(const DrawList&) const = default;
    void Clear() {
        quads.clear();
        clips.clear();
        blurs.clear();
    }
};

} // namespace platform
