#pragma once

#include "platform/draw/DrawList.h"
#include "platform/scene/Transform.h"

namespace platform {

class Canvas;
class Node;
class Renderer;
struct Sprite;

/// Turns the live tree into a draw list, and is what graphics draw themselves with. They work in the space of their
/// node: units from its pivot, y growing upwards.
class Painter {
public:
    /// The whole scene for a picture of that width, its corners in pixels.
    void PaintScene(DrawList& list, int pixelWidth);
    /// One node of it, without a part below it if need be.
    void PaintNode(DrawList& list, int pixelWidth, const Node& node, const Node* without);
    /// Of the scene's last picture; 0 when there was none.
    static int LastWidth();

    // --- For graphics
    /// How many pixels a unit of the node will take, in steps, so that what grows or shrinks for a moment need not be
    /// made anew for each frame.
    float PixelsPerUnit() const { return pixelsPerUnit; }
    float Opacity() const { return opacity; }
    /// Stretches the bitmap, or a part of it (in shares, from its upper left), over the rectangle. Without a bitmap the
    /// rectangle is filled.
    void AddRectangle(const std::shared_ptr<const Bitmap>& bitmap, const Rect& place, const Colour& colour,
                      const Rect& part = {0, 0, 1, 1});
    /// Of a picture in several pieces, which meet without a gap.
    void AddPiece(const std::shared_ptr<const Bitmap>& bitmap, const Rect& place, const Colour& colour,
                  const Rect& part);
    /// Any four corners, round the edge.
    void AddCorners(const std::shared_ptr<const Bitmap>& bitmap, const std::array<Vertex, 4>& corners,
                    const Colour& colour);
    /// What was drawn before, in its place on the screen.
    void AddPicture(const DrawList& drawn);
    void AddBlur(const Rect& place, float strength, const void* owner, bool isFrozen);
    Vec2 ToPixels(Vec2 point) const {
        return {point.x * x.x + point.y * y.x + origin.x, point.x * x.y + point.y * y.y + origin.y};
    }

private:
    void Begin(DrawList& target, int pixelWidth);
    void Enter(const Node& node);
    void Paint(const Node& node, const Canvas* canvas);
    void Clip(const Node& node);
    /// Lets the quads since then fade towards the edges of the node beyond which the content goes on.
    void FadeAtEdges(const Node& node, const Node& content, size_t since);
    Rect PixelsOf(const Node& node) const;
    /// Moves what was drawn since the list had so many quads, clips and blurs.
    void Pass(const class Passage& passage, std::array<size_t, 3> since);

    DrawList* list = nullptr;
    Vec2 toPixels, middle; // from the world
    Rect picture;          // in pixels
    float pixelsPerDesignUnit = 1;
    float opacity = 1; // of the groups around
    int clip = -1;
    const Node* skipped = nullptr;
    Vec2 x, y, origin; // of the node being drawn, in pixels
    float pixelsPerUnit = 1;
    bool isStraight = true; // neither turned nor scaled: edges fall on whole pixels
    bool isTurned = false;
};

} // namespace platform
