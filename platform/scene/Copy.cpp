#include "platform/scene/Description.h"

namespace platform {

std::shared_ptr<Node> Node::CopyOf(const Node& original, bool onlyLook) {
    Copies copies;
    std::vector<std::pair<Component*, Component*>> components;
    // Returns the component of `to` that corresponds to a component of `from`. Adds it, unless the constructor of
    // another component has already done so.
    const auto counterpart = [](const Node& from, std::size_t index, Node& to) -> Component& {
        const ComponentType& type = from.components[index]->Type();
        const auto isSame = [&](const auto& other) { return &other->Type() == &type; };
        auto sameTypeBefore =
            std::count_if(from.components.begin(), from.components.begin() + std::ptrdiff_t(index), isSame);
        for (const auto& copy : to.components)
            if (isSame(copy) && sameTypeBefore-- == 0) return *copy;
        return to.Add(type);
    };
    const auto copyNode = [&](this const auto& self, const Node& from) -> std::shared_ptr<Node> {
        const auto to = Node::Make(from.name);
        copies.Add(from, *to);
        to->active = from.active;
        to->CopyPlacement(from);
        for (std::size_t i = 0; i < from.components.size(); ++i) {
            Component& component = *from.components[i];
            if (onlyLook && !component.IsPartOfLook()) continue;
            Component& copy = counterpart(from, i, *to);
            copy.enabled = component.enabled;
            // With `onlyLook`, the copy must keep the look that the original has now. OnCreated and OnFirstFrame could
            // change it. So they are marked as already called.
            copy.created = copy.hadFirstFrame = onlyLook;
            copies.Add(component, copy);
            components.push_back({&component, &copy});
        }
        to->children.reserve(from.children.size());
        for (const auto& child : from.children) {
            auto copy = self(*child);
            copy->parent = to.get();
            to->children.push_back(std::move(copy));
        }
        return to;
    };
    auto copy = copyNode(original);
    for (const auto& [from, to] : components) from->Type().GetDescription().CopyFields(to, from, copies);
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
