// How arrangers do their work. For the files of this folder only; games use Arrangers.h.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

class Layout {
public:
    /// What the node's components would like it to measure. Whether any of them cares.
    static bool ContentWish(const Node& node, Axis axis, SizeWish& wish);
    /// What a child asks of its arranger: its LayoutItem comes first, then the size it has, then its content. A child
    /// that is stretched between its anchors and has no content takes what is left over.
    static SizeWish WishOf(const Node& node, Axis axis);
    static bool HasOtherLimit(const Node& node);
    /// The topmost node whose arrangement depends on this one; null when none does.
    static Node* TopOf(Node& node);
    static void Arrange(Node& top);
    static void Run(class Scene& scene);
};

inline float Along(Vec2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

} // namespace platform
