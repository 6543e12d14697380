// How arrangers do their work. For the files of this folder only; games use Arrangers.h.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

class Layout {
public:
    /// What the node would like to measure: its LayoutItem, else what it shows, else the size it has.
    static SizeWish WishOf(const Node& node, Axis axis);
    /// The topmost node whose arrangement depends on this one; null when none does.
    static Node* TopOf(Node& node);
    static void Arrange(Node& top);
    static void Run(class Scene& scene);
};

} // namespace platform
