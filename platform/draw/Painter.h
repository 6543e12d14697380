#pragma once

#include "platform/draw/DrawList.h"
#include "platform/scene/Transform.h"

namespace platform {

class Canvas;
class Node;
class Renderer;
struct Sprite;

/// Converts a scene to a draw list. Graphics pass positions in units of their own node, counted from the node's pivot;
/// y grows upwards.
class Painter {
public:
    /// Paints the whole scene for a picture that is `pixelWidth` pixels wide.
    void PaintScene(DrawList& list, int pixelWidth);
    /// Paints a node and everything below it, except for the node `excluded`.
    void PaintNode(DrawList& list, int pixelWidth, const Node& node, const Node* excluded);
    /// Returns the width in pixels of the last picture of the whole scene; 0 if there was none.
    static int LastWidth();

    // --- For graphics
    /// Returns the pixels per unit of the node. The value changes only in steps of a factor of two, so that a node that
    /// grows or shrinks is not rasterised anew for each frame.
    float PixelsPerUnit() const { return pixelsPerUnit; }
    float Opacity() const { return opacity; }
    /// Stretches the bitmap over the rectangle. `part` selects a part of the bitmap: it has values from 0 to 1, counted
    /// from the upper left corner. Without a bitmap, fills the rectangle with the colour.
    void AddRectangle(const std::shared_ptr<const Bitmap>& bitmap, const Rect& rectangle, const Colour& colour,
                      const Rect& part = {0, 0, 1, 1});
    /// Like AddRectangle, but moves the edges to whole pixels, so that no gap appears between adjacent pieces of a
    /// picture.
    void AddPiece(const std::shared_ptr<const Bitmap>& bitmap, const Rect& rectangle, const Colour& colour,
                  const Rect& part);
    /// Draws a quadrilateral. Its corners are in the order in which they follow each other along the outline.
    void AddQuad(const std::shared_ptr<const Bitmap>& bitmap, const std::array<Vertex, 4>& corners,
                 const Colour& colour);
    /// Adds the quads and clips of an earlier draw list, at the same position on the screen. Does not add its blurs.
    void AddPicture(const DrawList& drawn);
    void AddBlur(const Rect& rectangle, float strength, const void* owner, bool isFrozen);
    Vec2 ToPixels(Vec2 point) const {
        return {point.x * x.x + point.y * y.x + origin.x, point.x * x.y + point.y * y.y + origin.y};
    }

private:
    void BeginPicture(DrawList& target, int pixelWidth);
    void EnterNodeSpace(const Node& node);
    void Paint(const Node& node, const Canvas* canvas);
    void Clip(const Node& node);
    /// Fades out the content at those edges of the node that cut it off. Changes only the quads from index `since` on.
    void FadeAtEdges(const Node& node, const Node& content, size_t since);
    Rect PixelBounds(const Node& node) const;
    /// Scales the parts of the picture that belong to a node in transition. `since` contains the numbers of quads,
    /// clips and blurs in the draw list before the node was drawn.
    void ApplyTransition(const class NodeTransition& transition, std::array<size_t, 3> since);

    DrawList* list = nullptr;
    Vec2 toPixels, pictureCentre; // position in pixels = position in the world * toPixels + pictureCentre
    Rect picture;                 // in pixels
    float pixelsPerDesignUnit = 1;
    float opacity = 1; // opacity of the node being drawn, multiplied by that of the nodes above it
    int clip = -1;
    const Node* skipped = nullptr;
    Vec2 x, y, origin; // axes and origin of the node being drawn, in pixels
    float pixelsPerUnit = 1;
    bool isPixelAligned = true; // whether corners are rounded to whole pixels, so that edges look sharp
    bool isTurned = false;
};

} // namespace platform
