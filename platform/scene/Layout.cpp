#include "platform/scene/Layout.h"

#include "platform/scene/Arrangers.h"
#include "platform/scene/Scene.h"

namespace platform {

bool Layout::GetContentSizeHint(const Node& node, Axis axis, SizeHint& hint) {
    bool hasContent = false;
    for (const auto& component : node.components) {
        SizeHint componentHint;
        if (!component->enabled || !component->GetSizeHint(axis, componentHint)) continue;
        hasContent = true;
        hint = {std::max(hint.minimum, componentHint.minimum), std::max(hint.preferred, componentHint.preferred),
                std::max(hint.share, componentHint.share)};
    }
    return hasContent;
}

SizeHint Layout::GetSizeHint(const Node& node, Axis axis) {
    const auto* item = node.Get<LayoutItem>();
    if (item && Along(item->preferred, axis) >= 0)
        return {Along(item->minimum, axis), Along(item->preferred, axis), Along(item->share, axis)};

    const auto* fit = node.hasArranger ? node.Get<FitContent>() : nullptr;
    const bool fits = fit && fit->IsEnabled() && (axis == Axis::Horizontal ? fit->width : fit->height);
    const bool fills = Along(node.anchorMax - node.anchorMin, axis) > 0;
    SizeHint hint;
    if (!fits && !fills)
        hint.minimum = hint.preferred = Along(node.sizeDelta, axis);
    else if (!GetContentSizeHint(node, axis, hint))
        hint.share = 1;
    if (item) {
        hint.minimum = std::max(hint.minimum, Along(item->minimum, axis));
        if (Along(item->share, axis) > 0) hint = {Along(item->minimum, axis), 0, Along(item->share, axis)};
    }
    hint.preferred = std::max(hint.preferred, hint.minimum);
    return hint;
}

/// Whether the parent's size has changed, and FitContent::inside keeps the node from becoming larger than its parent.
bool Layout::HasLimitChanged(const Node& node) {
    const auto* fit = node.hasArranger && node.parent ? node.Get<FitContent>() : nullptr;
    if (!fit || fit->inside < 0) return false;
    const Vec2 currentSize = node.parent->Size(), previousSize = node.parent->reportedSize;
    return currentSize.x != previousSize.x || currentSize.y != previousSize.y;
}

Node* Layout::FindLayoutRoot(Node& node) {
    Node* top = node.hasArranger ? &node : nullptr;
    for (Node* above = node.parent; above && above->hasArranger; above = above->parent) top = above;
    return top;
}

void Layout::Arrange(Node& top) {
    const auto arrange = [](this const auto& self, Node& node, Axis axis) -> void {
        if (node.hasArranger) {
            // FitContent sets the node's own size, so it runs before the other arrangers.
            const auto* fitContentType = &TypeOf<FitContent>();
            for (const bool isFitting : {true, false})
                for (const auto& component : node.components)
                    if (component->enabled && (component->type == fitContentType) == isFitting)
                        component->Arrange(axis);
        }
        for (const auto& child : node.children)
            if (child->active) self(*child, axis);
        node.arrangedSize = node.Size();
    };
    arrange(top, Axis::Horizontal);
    arrange(top, Axis::Vertical);
}

void Layout::Run(Scene& scene) {
    // Arranging a node changes the sizes below it, which other arrangers may depend on. The sizes become stable after a
    // few rounds.
    for (int round = 0; round < 8; ++round) {
        for (std::size_t i = 0; i < scene.movedNodes.size(); ++i) {
            Node& node = *scene.movedNodes[i];
            if (!node.activeInTree || !(node.hasArranger || node.parent->hasArranger)) continue;
            const Vec2 size = node.Size();
            if (size.x != node.arrangedSize.x || size.y != node.arrangedSize.y || HasLimitChanged(node))
                node.RequestLayout();
        }
        if (scene.layoutRequests.empty()) break;
        std::vector<Node*> tops;
        for (const auto& request : std::exchange(scene.layoutRequests, {}))
            if (Node* node = request.Get(); node && node->activeInTree && std::ranges::find(tops, node) == tops.end())
                tops.push_back(node);
        for (Node* top : tops)
            if (std::ranges::none_of(tops, [&](Node* other) { return other != top && top->IsWithin(*other); }))
                Arrange(*top);
    }
}

} // namespace platform
