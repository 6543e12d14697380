#pragma once

#include "platform/scene/Node.h"

namespace platform {

class Description;

enum class Axis { Horizontal, Vertical };

/// What something would like to measure along one axis. A share above 0 takes part in what is left over.
struct SizeWish {
    float minimum = 0, preferred = 0, share = 0;
};

/// Something that a node can do or show. Derive from it, name the fields that a layout fills and the operations that it
/// may call in `static void Describe(Description&)`, and override the hooks you need: they are private here, so there
/// is nothing to call on. What a hook throws ends that hook alone and is logged.
///
/// Operations may be called on components that were never active: what they need belongs into the constructor.
class Component : public Object {
public:
    Component();
    ~Component() override;

    /// Empty once this component was destroyed, which a task of it may outlive.
    const Ref<Node> node;

    /// The component's own switch, apart from the node's.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    /// Switched on, and its node active in the tree.
    bool IsLive() const { return live; }

    const ComponentType& Type() const { return *type; }
    static void Describe(Description&) {}

private:
    friend class Node;
    friend class Engine;
    friend class Scene;
    friend class Layout;

    /// Once, the first time the node is active in the tree; inside the call that made or activated it.
    virtual void OnCreated() {}
    /// Right after OnCreated, then each time the component becomes live.
    virtual void OnEnabled() {}
    /// Once, before the first OnFrame and before it is drawn, but after the code that made it has filled it in.
    virtual void OnFirstFrame() {}
    virtual void OnFrame() { wantsFrames = false; }
    /// After the frame's layout is final: to follow what the layout moved.
    virtual void OnLateFrame() { wantsLateFrames = false; }
    /// The node's rectangle changed size.
    virtual void OnResized() {}
    virtual void OnDisabled() {}
    /// Once, if OnCreated ran.
    virtual void OnDestroyed() {}
    /// The app went to the background (true) or came back.
    virtual void OnPaused(bool paused) {}
    virtual void OnQuitting() {}

    /// Whether it only shows or arranges something, so that a copy of the node's look has it as well.
    virtual bool IsLook() const { return false; }

    /// What arrangers ask of a picture, a text, or a row of them. Heights are asked for when the width is final.
    /// Answering false means no wish.
    virtual bool Wish(Axis axis, SizeWish& wish) { return false; }
    /// Places the children along one axis, parents first.
    virtual void Arrange(Axis axis) {}

    const ComponentType* type = nullptr;
    bool enabled = true, created = false, live = false, begun = false, listed = false, ended = false;
    bool wantsFrames = true, wantsLateFrames = true;
};

/// A class of components: how to make one and what its layout may name.
struct ComponentType {
    std::string_view name;
    const std::type_info& info;
    std::shared_ptr<Component> (*make)();
    void (*describe)(Description&);

    /// Fields and operations, gathered on first use.
    const Description& Described() const;
};

/// "TeaBreakDialog" for client::TeaBreakDialog.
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

/// Lets layouts name the class, from the registration function of its feature. Under a name that is taken already the
/// new class stands in for the old one.
void RegisterComponent(std::string_view name, const ComponentType& type);
template <class T> void RegisterComponent(std::string_view name = NameOfType<T>()) {
    RegisterComponent(name, TypeOf<T>());
}
const ComponentType* FindComponentType(std::string_view name);

/// A copy of a whole tree with its present look: names, switches, placement and all described fields. References
/// inside the tree point at the copies. It becomes the last child of the parent, or a node at the root of the scene.
Node& Copy(const Node& original, Node* parent = nullptr);
/// A copy that only looks like the original does now: nothing in it listens, answers to touches or acts by itself.
Node& CopyLook(const Node& original, Node* parent = nullptr);

/// At the end of the frame: until then the target counts as existing. What is gone already is left alone.
void Destroy(Ref<Node> node);
void Destroy(Ref<Component> component);
/// At once, for instance before a list is built anew.
void DestroyNow(Ref<Node> node);
void DestroyNow(Ref<Component> component);

/// The component, if it is one of that class. Classes without heirs are told apart at once: every button looks for
/// groups above it in each frame.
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
