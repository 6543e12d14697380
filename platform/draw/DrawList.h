#pragma once

#include "platform/core/Geometry.h"
#include "platform/draw/Bitmap.h"

namespace platform {

/// A corner of a quad: its position in pixels from the top left, and its texture coordinates as shares of the bitmap's
/// width and height.
struct Vertex {
    Vec2 position, texture;
    bool operator==(const Vertex&) const = default;
};

/// A part of the picture with four corners. A triangle repeats one of them.
struct Quad {
    std::shared_ptr<const Bitmap> bitmap; // null for a plain colour
    std::array<Vertex, 4> corners;        // in order round the edge
    Colour colour;                        // multiplied with the colours of the bitmap
    int clip = -1;                        // index in DrawList::clips; -1 for none
    std::uint64_t revision = 0;           // revision of the bitmap, which changes with its pixels
    bool operator==(const Quad&) const = default;
};

/// Blurs what the quads before it have drawn.
struct Blur {
    size_t before = 0; // index of the first quad that is drawn after the blur
    float strength = 0;
    Rect area;                   // in pixels
    const void* owner = nullptr; // panel that the blurred copy belongs to
    bool frozen = false;         // true: show the owner's last copy instead of a new one
    bool operator==(const Blur&) const = default;
};

/// The contents of a picture, from back to front.
struct DrawList {
    int width = 0, height = 0; // of the picture, in pixels
    std::vector<Quad> quads;
    std::vector<Rect> clips;
    std::vector<Blur> blurs; // in the order in which they are drawn

    bool operator==(const DrawList&) const = default;
    void Clear() {
        quads.clear();
        clips.clear();
        blurs.clear();
    }
};

} // namespace platform
