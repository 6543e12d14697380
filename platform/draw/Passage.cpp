#include "platform/draw/Passage.h"

#include "platform/draw/Painter.h"

namespace platform {

Node* Afterimage::Create(const Node& node, const Node& below, const Node* without) {
    const int width = Painter::LastWidth();
    if (width <= 0 || !node.IsActiveInTree()) return nullptr;
    DrawList picture;
    Painter().PaintNode(picture, width, node, without);
    Node& image = Node::Create("Afterimage", below.Parent());
    image.SetSiblingIndex(below.SiblingIndex());
    image.Stretch();
    image.Add<Afterimage>().picture = std::move(picture);
    return &image;
}

void Afterimage::Paint(Painter& painter, const Rect&) { painter.AddPicture(picture); }

} // namespace platform
