#pragma once

#include "platform/scene/Node.h"

namespace platform {

/// What catches touches at a point of the screen, nearest first. The skipped node lets them through.
std::vector<Node*> NodesAt(Vec2 point, const Node* skipped = nullptr);
/// The nearest of them. A button that is smaller than a finger is hit a little beside it as well, where nothing else
/// can be tapped.
Node* TopNodeAt(Vec2 point);
/// The nearest of them, and nothing beside the point.
Node* ExactlyAt(Vec2 point);
bool InvitesTouchesAt(Vec2 point);

} // namespace platform
