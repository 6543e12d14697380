#pragma once

#include "platform/scene/Node.h"

namespace platform {

/// Returns the nodes that catch touches at a point of the screen, topmost first. Ignores `skipped` and its descendants.
std::vector<Node*> NodesAt(Vec2 point, const Node* skipped = nullptr);
/// Returns the topmost node at the point. Buttons that are smaller than a finger also catch touches a little beside
/// them.
Node* TopNodeAt(Vec2 point);
/// Returns the topmost node under the point. Ignores small buttons beside the point.
Node* TopNodeExactlyAt(Vec2 point);
bool ReactsToTapsAt(Vec2 point);

} // namespace platform
