#pragma once

#include "platform/draw/DrawList.h"
#include "platform/draw/Graphic.h"

namespace platform {

/// Scales and fades only the drawing of a node; touches and layout are not affected.
class NodeTransition : public Component {
public:
    float scale = 1, opacity = 1;
    Vec2 centre;

private:
    bool IsPartOfLook() const override { return true; }
};

/// A snapshot of a node, shown for a moment after the node has gone.
class NodeSnapshot : public Graphic {
public:
    /// Creates a snapshot of `node` directly behind `nodeAbove`. Leaves out the node `excluded`. Returns null if `node`
    /// is inactive or nothing has been drawn yet.
    static Node* Create(const Node& node, const Node& nodeAbove, const Node* excluded = nullptr);

private:
    void Paint(Painter& painter, const Rect& place) override;
    DrawList picture;
};

} // namespace platform
