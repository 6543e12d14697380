#include "platform/input/Hits.h"

#include "platform/draw/Graphic.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {

struct Search {
    Vec2 point;
    const Node* skipped;
    size_t limit;
    std::vector<Node*> found;

    bool IsOver(const Node& node) const {
        const auto local = Engine::Get().ScreenToLocal(point, node);
        return local && node.LocalRect().Contains(*local);
    }

    /// From the front to the back: later children first, the node itself after them.
    void Visit(Node& node, const Canvas* canvas) {
        if (!node.IsActive() || &node == skipped || found.size() >= limit) return;
        bool isTarget = false, isClipped = false;
        for (Component* component : node.Components()) {
            if (const auto* target = dynamic_cast<TouchTarget*>(component)) isTarget |= target->CatchesTouches();
            if (const auto* other = dynamic_cast<Canvas*>(component);
                other && other != canvas && other->DrawsByItself())
                return;
            if (!component->IsEnabled()) continue;
            if (const auto* graphic = dynamic_cast<Graphic*>(component)) isTarget |= graphic->catches;
            if (const auto* group = dynamic_cast<OpacityGroup*>(component); group && !group->blocksTouches) return;
            if (const auto* filter = dynamic_cast<TouchFilter*>(component);
                filter && filter->letsThrough && filter->letsThrough())
                return;
            isClipped |= dynamic_cast<ClipArea*>(component) != nullptr;
        }
        if (isClipped && !IsOver(node)) return;
        for (int i = node.ChildCount(); i-- > 0;) Visit(node.Child(i), canvas);
        if (isTarget && found.size() < limit && IsOver(node)) found.push_back(&node);
    }
};

std::vector<Node*> Find(Vec2 point, const Node* skipped, size_t limit) {
    Search search{point, skipped, limit, {}};
    for (const Canvas* canvas : Canvas::InDrawOrder() | std::views::reverse) search.Visit(*canvas->node, canvas);
    return std::move(search.found);
}

} // namespace

std::vector<Node*> NodesAt(Vec2 point, const Node* skipped) {
    return Find(point, skipped, std::numeric_limits<size_t>::max());
}

Node* TopNodeAt(Vec2 point) {
    const auto found = Find(point, nullptr, 1);
    return found.empty() ? nullptr : found.front();
}

bool InvitesTouchesAt(Vec2 point) {
    for (const Node* at = TopNodeAt(point); at; at = at->Parent())
        for (Component* component : at->Components())
            if (const auto* target = dynamic_cast<TouchTarget*>(component); target && target->InvitesTouches())
                return true;
    return false;
}

} // namespace platform
