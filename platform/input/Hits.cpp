#include "platform/input/Hits.h"

#include "platform/draw/Graphic.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"
#include "platform/scene/MarkedForDestruction.h"

namespace platform {

namespace {

constexpr float fingerWidth = 120; // smaller buttons also react to touches beside them; in layout units

struct HitTest {
    Vec2 point;
    const Node* skipped;
    size_t maxNodes;
    std::vector<Node*> found;

    bool ContainsPoint(const Node& node) const {
        const auto local = Engine::Get().ScreenToLocal(point, node);
        return local && node.LocalRect().Contains(*local);
    }

    /// Adds the nodes that catch a touch at `point` to `found`, from front to back: first the children, beginning with
    /// the last one, then the node itself.
    void Visit(Node& node, const Canvas* canvas) {
        if (!node.IsActive() || &node == skipped || found.size() >= maxNodes || IsMarkedForDestruction(node)) return;
        bool isTarget = false, isClipped = false;
        for (Component* component : node.Components()) {
            if (const auto* target = dynamic_cast<TouchTarget*>(component)) isTarget |= target->CatchesTouches();
            if (const auto* other = dynamic_cast<Canvas*>(component);
                other && other != canvas && other->IsDrawnSeparately())
                return;
            if (!component->IsEnabled()) continue;
            if (const auto* graphic = dynamic_cast<Graphic*>(component)) isTarget |= graphic->catchesTouches;
            if (const auto* group = dynamic_cast<OpacityGroup*>(component); group && !group->blocksTouches) return;
            if (const auto* filter = dynamic_cast<TouchFilter*>(component);
                filter && filter->letsThrough && filter->letsThrough())
                return;
            isClipped |= dynamic_cast<ClipArea*>(component) != nullptr;
        }
        if (isClipped && !ContainsPoint(node)) return;
        for (int i = node.ChildCount(); i-- > 0;) Visit(node.Child(i), canvas);
        if (isTarget && found.size() < maxNodes && ContainsPoint(node)) found.push_back(&node);
    }
};

std::vector<Node*> FindNodes(Vec2 point, const Node* skipped, size_t maxNodes) {
    HitTest search{point, skipped, maxNodes, {}};
    for (const Canvas* canvas : Canvas::InDrawOrder() | std::views::reverse) search.Visit(*canvas->node, canvas);
    return std::move(search.found);
}

/// Returns the node, or its nearest ancestor, that reacts to taps.
const Node* FindTapTarget(const Node* at) {
    for (; at; at = at->Parent())
        for (Component* component : at->Components())
            if (const auto* target = dynamic_cast<TouchTarget*>(component); target && target->ReactsToTaps()) return at;
    return nullptr;
}

/// Whether the point would hit the button if the button were at least as wide and as high as a finger.
bool IsWithinFingerWidth(const Node& button, Vec2 point) {
    const Engine& engine = Engine::Get();
    const auto corners = button.WorldCorners();
    const Vec2 one = engine.WorldToScreen(corners[0]), other = engine.WorldToScreen(corners[2]);
    const float finger = fingerWidth * engine.ScreenSize().x / designWidth;
    const auto isNear = [&](float from, float to, float at) {
        return std::abs(at - (from + to) / 2) <= std::max(std::abs(to - from), finger) / 2;
    };
    return isNear(one.x, other.x, point.x) && isNear(one.y, other.y, point.y);
}

Node* SmallButtonBeside(Vec2 point) {
    const Vec2 screen = Engine::Get().ScreenSize();
    const float unit = screen.x / designWidth;
    for (const float distance : {12.f, 24.f, 36.f})
        for (int direction = 0; direction < 8; ++direction) {
            const float angle = float(direction) * std::numbers::pi_v<float> / 4;
            const Vec2 beside = point + Vec2{std::cos(angle), std::sin(angle)} * (distance * unit);
            if (!Rect{0, 0, screen.x, screen.y}.Contains(beside)) continue;
            Node* found = TopNodeExactlyAt(beside);
            if (const Node* button = FindTapTarget(found); button && IsWithinFingerWidth(*button, point)) return found;
        }
    return nullptr;
}

} // namespace

std::vector<Node*> NodesAt(Vec2 point, const Node* skipped) {
    return FindNodes(point, skipped, std::numeric_limits<size_t>::max());
}

Node* TopNodeExactlyAt(Vec2 point) {
    const auto found = FindNodes(point, nullptr, 1);
    return found.empty() ? nullptr : found.front();
}

Node* TopNodeAt(Vec2 point) {
    Node* exact = TopNodeExactlyAt(point);
    Node* beside = FindTapTarget(exact) ? nullptr : SmallButtonBeside(point);
    return beside ? beside : exact;
}

bool ReactsToTapsAt(Vec2 point) { return FindTapTarget(TopNodeExactlyAt(point)); }

} // namespace platform
