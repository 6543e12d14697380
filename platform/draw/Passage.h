#pragma once

#include "platform/draw/DrawList.h"
#include "platform/draw/Graphic.h"

namespace platform {

/// How a node and all below it are drawn while they come or go: smaller, about a place in the world, and paler. Touches
/// and measures see them where they belong.
class Passage : public Component {
public:
    float scale = 1, opacity = 1;
    Vec2 about;

private:
    bool IsLook() const override { return true; }
};

/// What a node looked like when it went, to be seen for a moment longer.
class Afterimage : public Graphic {
public:
    /// Leaves one right below another node, without a part of it if need be. Null where nobody looks at the screen.
    static Node* Leave(const Node& node, const Node& below, const Node* without = nullptr);

private:
    void Paint(Painter& painter, const Rect& place) override;
    DrawList picture;
};

} // namespace platform
