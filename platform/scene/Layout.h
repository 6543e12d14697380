// The layout algorithm. For the files of this folder only; games use Arrangers.h.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

class Layout {
public:
    /// Combines the size hints of the node's components. Returns false if none of them has one.
    static bool GetContentSizeHint(const Node& node, Axis axis, SizeHint& hint);
    static SizeHint GetSizeHint(const Node& node, Axis axis);
    static bool HasLimitChanged(const Node& node);
    /// Returns the topmost node whose layout depends on this one; null for none.
    static Node* FindLayoutRoot(Node& node);
    static void Arrange(Node& top);
    static void Run(class Scene& scene);
};

inline float Along(Vec2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

} // namespace platform
