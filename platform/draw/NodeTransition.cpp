#include "platform/draw/NodeTransition.h"

#include "platform/draw/Painter.h"

namespace platform {

Node* NodeSnapshot::Create(const Node& node, const Node& inFront, const Node* excluded) {
    const int width = Painter::LastWidth();
    if (width <= 0 || !node.IsActiveInTree()) return nullptr;
    DrawList picture;
    Painter().PaintNode(picture, width, node, excluded);
    Node& image = Node::Create("NodeSnapshot", inFront.Parent());
    image.SetSiblingIndex(inFront.SiblingIndex());
    image.Stretch();
    image.Add<NodeSnapshot>().picture = std::move(picture);
    return &image;
}

void NodeSnapshot::Paint(Painter& painter, const Rect&) { painter.AddPicture(picture); }

} // namespace platform
