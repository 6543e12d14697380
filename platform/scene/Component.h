#pragma once

#include "platform/scene/Node.h"

namespace platform {

class Description;

enum class Axis { Horizontal, Vertical };

/// The size that a node prefers along one axis. Nodes with a `share` divide the remaining room in proportion to it.
struct SizeHint {
    float minimum = 0, preferred = 0, share = 0;
};

/// A behaviour or look of a node.
/// A layout may call functions of a component that was never active. So the constructor must initialise what they need.
class Component : public Object {
public:
    Component();
    ~Component() override;

    /// The node to which the component belongs. Empty once the node is destroyed, which may happen while a task of the
    /// component is running.
    const Ref<Node> node;

    /// Whether the component itself is enabled. This does not depend on whether its node is active.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    /// Whether the component is enabled and its node is active in the tree.
    bool IsLive() const { return live; }

    const ComponentType& Type() const { return *type; }
    static void Describe(Description&) {}

private:
    friend class Node;
    friend class Engine;
    friend class Scene;
    friend class Layout;

    /// Called once, immediately when the node becomes active in the tree for the first time.
    virtual void OnCreated() {}
    /// Called each time the component becomes active: it is enabled, and its node is active in the tree.
    virtual void OnEnabled() {}
    /// Called once, before the first OnFrame, when the code that created the component has set its fields.
    virtual void OnFirstFrame() {}
    virtual void OnFrame() { wantsFrames = false; }
    /// Called after the frame's layout, for components that depend on the positions of other nodes. The layout is
    /// updated again before the frame is drawn.
    virtual void OnLateFrame() { wantsLateFrames = false; }
    /// Called when the node's rectangle has changed its size.
    virtual void OnResized() {}
    virtual void OnDisabled() {}
    /// Called once when the component is destroyed, if OnCreated has run.
    virtual void OnDestroyed() {}
    /// Called when the app goes to the background (true) or comes back.
    virtual void OnPaused(bool paused) {}
    virtual void OnQuitting() {}

    /// Whether the component only draws or arranges something. CopyLook copies only such components.
    virtual bool IsPartOfLook() const { return false; }

    /// Sets `hint` to the size that the component prefers along one axis. Returns false if it prefers none. When the
    /// height is requested, the width is already final.
    virtual bool GetSizeHint(Axis axis, SizeHint& hint) { return false; }
    /// Places the children along one axis. Parents are called before their children.
    virtual void Arrange(Axis axis) {}

    const ComponentType* type = nullptr;
    bool enabled = true, created = false, live = false, hadFirstFrame = false, isListed = false, hasEnded = false;
    bool wantsFrames = true, wantsLateFrames = true;
};

/// Describes a class of components: how to create one, and which of its fields and functions layouts may use.
struct ComponentType {
    std::string_view name;
    const std::type_info& info;
    std::shared_ptr<Component> (*make)();
    void (*describe)(Description&);

    /// Returns the fields and functions that `describe` lists. Calls `describe` only on first use.
    const Description& GetDescription() const;
};

/// Returns the name of a class without its namespace, such as "TeaBreakDialog".
template <class T> constexpr std::string_view NameOfType() {
    std::string_view text = __PRETTY_FUNCTION__; // "… [T = client::TeaBreakDialog]"
    text.remove_suffix(1);
    text.remove_prefix(text.find("T = ") + 4);
    const auto colon = text.rfind(':', text.find('<'));
    return colon == text.npos ? text : text.substr(colon + 1);
}

template <class T> const ComponentType& TypeOf() {
    static const ComponentType type{NameOfType<T>(), typeid(T),
                                    []() -> std::shared_ptr<Component> {
                                        if constexpr (std::is_abstract_v<T>)
                                            return nullptr;
                                        else
                                            return std::make_shared<T>();
                                    },
                                    &T::Describe};
    return type;
}

/// Makes the class available to layouts. A later class of the same name replaces the earlier one.
void RegisterComponent(std::string_view name, const ComponentType& type);
template <class T> void RegisterComponent(std::string_view name = NameOfType<T>()) {
    RegisterComponent(name, TypeOf<T>());
}
const ComponentType* FindComponentType(std::string_view name);

/// Copies a whole tree with its current state. References inside the tree point at the copies.
Node& Copy(const Node& original, Node* parent = nullptr);
/// Copies only the current look of a tree. The copy does not react to touches or signals, and does nothing by itself.
Node& CopyLook(const Node& original, Node* parent = nullptr);

/// Destroys the target before the next frame is drawn.
void Destroy(Ref<Node> node);
void Destroy(Ref<Component> component);
/// Destroys the target at once, for instance before a list is rebuilt.
void DestroyNow(Ref<Node> node);
void DestroyNow(Ref<Component> component);

/// Like dynamic_cast, but faster for final classes.
template <class T> T* As(Component& component) {
    if constexpr (std::is_final_v<T>)
        return &typeid(component) == &typeid(T) ? static_cast<T*>(&component) : nullptr;
    else
        return dynamic_cast<T*>(&component);
}

template <class T> T* Node::Get() const {
    for (const auto& component : components)
        if (auto* match = As<T>(*component)) return match;
    return nullptr;
}

template <class T> T* Node::GetUpwards() const {
    for (const Node* at = this; at; at = at->parent)
        if (auto* match = at->Get<T>()) return match;
    return nullptr;
}

template <class T> T* Node::GetBelow() const {
    if (auto* match = Get<T>()) return match;
    for (const auto& child : children)
        if (auto* match = child->GetBelow<T>()) return match;
    return nullptr;
}

template <class T> std::vector<T*> Node::GetAllBelow() const {
    std::vector<T*> found;
    const auto gather = [&found](this const auto& self, const Node& at) -> void {
        for (const auto& component : at.components)
            if (auto* match = As<T>(*component)) found.push_back(match);
        for (const auto& child : at.children) self(*child);
    };
    gather(*this);
    return found;
}

} // namespace platform
