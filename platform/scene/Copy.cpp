#include "platform/scene/Description.h"

namespace platform {

std::shared_ptr<Node> Node::CopyOf(const Node& original, bool onlyLook) {
    Copies copies;
    std::vector<std::pair<const Component*, Component*>> components;
    // The constructor of another component may have added the copy already.
    const auto copyComponent = [](const Node& from, const std::shared_ptr<Component>& original,
                                  Node& to) -> Component& {
        const auto isAlike = [&](const auto& other) { return &other->Type() == &original->Type(); };
        auto before = std::count_if(from.components.data(), &original, isAlike);
        for (const auto& copy : to.components)
            if (isAlike(copy) && before-- == 0) return *copy;
        return to.Add(original->Type());
    };
    const auto copyNode = [&](this const auto& self, const Node& from) -> std::shared_ptr<Node> {
        const auto to = Node::Make(from.name);
        copies.Add(from, *to);
        to->active = from.active;
        to->CopyPlacement(from);
        for (const auto& component : from.components) {
            if (onlyLook && !component->IsLook()) continue;
            Component& copy = copyComponent(from, component, *to);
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
