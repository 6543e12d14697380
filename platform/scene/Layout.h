// The layout algorithm. For the files of this folder only; games use Arrangers.h.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

class Layout {
public:
    /// Combines the size wishes of the node's components. Returns whether there are any.
    static bool ContentWish(const Node& node, Axis axis, SizeWish& wish);
    /// Returns a child's size wish: that of its LayoutItem, else the size it has, else that of its content. A child
    /// that is stretched between its anchors and has no content takes the remaining room.
    static SizeWish WishOf(const Node& node, Axis axis);
    static bool HasLimitChanged(const Node& node);
    /// Returns the topmost node whose layout depends on this one; null for none.
    static Node* TopOf(Node& node);
    static void Arrange(Node& top);
    static void Run(class Scene& scene);
};

inline float Along(Vec2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

} // namespace platform
