#include "platform/scene/Description.h"

namespace platform {

namespace {

/// The component of the copy that stands for this one: the constructor of another may have added it already.
Component& CounterpartOf(const Component& original, const Node& from, Node& to) {
    const auto sameType = [&](const Component* other) { return &other->Type() == &original.Type(); };
    const auto originals = from.Components(), copies = to.Components();
    int index = 0;
    for (const Component* other : originals) {
        if (other == &original) break;
        index += sameType(other);
    }
    for (Component* copy : copies)
        if (sameType(copy) && index-- == 0) return *copy;
    return to.Add(original.Type());
}

} // namespace

std::shared_ptr<Node> Node::CopyOf(const Node& original, bool onlyLook) {
    Copies copies;
    std::vector<std::pair<const Component*, Component*>> components;
    const auto copyNode = [&](this const auto& self, const Node& from) -> std::shared_ptr<Node> {
        const auto to = Node::Make(from.name);
        copies.Add(from, *to);
        to->active = from.active;
        to->CopyPlacement(from);
        for (const auto& component : from.components) {
            if (onlyLook && !component->IsLook()) continue;
            Component& copy = CounterpartOf(*component, from, *to);
            copy.enabled = component->enabled;
            copy.created = copy.begun = onlyLook; // what it did at its beginning shows already
            copies.Add(*component, copy);
            components.push_back({component.get(), &copy});
        }
        for (const auto& child : from.children) {
            const auto copy = self(*child);
            copy->parent = to.get();
            to->children.push_back(copy);
        }
        return to;
    };
    const auto copy = copyNode(original);
    for (const auto& [from, to] : components)
        from->Type().Described().CopyFields(to, const_cast<Component*>(from), copies);
    return copy;
}

Node& Copy(const Node& original, Node* parent) {
    const auto copy = Node::CopyOf(original);
    copy->SetParent(parent);
    return *copy;
}

Node& CopyLook(const Node& original, Node* parent) {
    const auto copy = Node::CopyOf(original, true);
    copy->SetParent(parent);
    return *copy;
}

} // namespace platform
