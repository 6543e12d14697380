#include "platform/draw/NodeTransition.h"

#include "platform/draw/Painter.h"

namespace platform {

Node* NodeSnapshot::Create(const Node& node, const Node& nodeAbove, const Node* excluded) {
    const int width = Painter::LastWidth();
    if (width <= 0 || !node.IsActiveInTree()) return nullptr;
    DrawList picture;
    Painter().PaintNode(picture, width, node, excluded);
    Node& image = Node::Create("NodeSnapshot", nodeAbove.Parent());
    image.SetSiblingIndex(nodeAbove.SiblingIndex());
    image.Stretch();
    image.Add<NodeSnapshot>().picture = std::move(picture);
    return &image;
}

void NodeSnapshot::Paint(Painter& painter, const Rect&) { painter.AddPicture(picture); }

} // namespace platform
