#include "platform/scene/Scene.h"

#include "platform/scene/Engine.h"
#include "platform/scene/Layout.h"

namespace platform {

Scene::Scene() : root(new Node("")) {
    root->activeInTree = root->isPlacementValid = root->isHiddenRoot = true;
    root->sizeDelta = {};
}

void Scene::Clear() {
    for (Node* node : root->Children()) DestroyWithHooks(*node);
    FreeDestroyed();
}

template <class F> void Scene::CallHook(Component& component, const char* hook, F call) {
    MainLoop::Get().RunGuarded(hook, [&] {
        try {
            call(component);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{} ({} at {})", error.what(), component.type->name,
                                                 component.node ? component.node->Path() : "no node"));
        }
    });
}

template <class F> void Scene::ForAllLive(F call) {
    std::vector<Component*> all;
    const auto gather = [&all](this const auto& self, Node& node) -> void {
        for (const auto& component : node.components)
            if (component->live) all.push_back(component.get());
        for (const auto& child : node.children) self(*child);
    };
    gather(*root);
    for (Component* component : all)
        if (component->live) call(*component);
}

void Scene::NotifyPaused(bool paused) {
    ForAllLive(
        [&](Component& component) { CallHook(component, "OnPaused", [&](Component& c) { c.OnPaused(paused); }); });
}

void Scene::NotifyQuitting() {
    ForAllLive([&](Component& component) { CallHook(component, "OnQuitting", [](Component& c) { c.OnQuitting(); }); });
}

void Scene::RunFirstFrames() {
    while (!awaitingFirstFrame.empty())
        for (const auto& component : std::exchange(awaitingFirstFrame, {})) {
            if (component->hadFirstFrame) continue;
            if (!component->live) { // was hidden before its first frame; it joins the list again when it is shown
                component->isListed = false;
                continue;
            }
            component->hadFirstFrame = true;
            receivingFrames.push_back(component);
            CallHook(*component, "OnFirstFrame", [](Component& c) { c.OnFirstFrame(); });
        }
}

void Scene::RunFrameHooks() {
    RunFirstFrames();
    const std::size_t count = receivingFrames.size(); // components added during the loop run from the next frame on
    for (std::size_t i = 0; i < count; ++i) {
        Component& component = *receivingFrames[i];
        if (component.live && component.wantsFrames) CallHook(component, "OnFrame", [](Component& c) { c.OnFrame(); });
    }
}

void Scene::RunLateFrames() {
    const std::size_t count = receivingFrames.size();
    for (std::size_t i = 0; i < count; ++i) {
        Component& component = *receivingFrames[i];
        if (component.live && component.wantsLateFrames)
            CallHook(component, "OnLateFrame", [](Component& c) { c.OnLateFrame(); });
    }
    std::erase_if(receivingFrames, [](const auto& component) {
        const bool keep = component->live && (component->wantsFrames || component->wantsLateFrames);
        component->isListed = keep;
        return !keep;
    });
}

void Scene::RunLayout() {
    for (int round = 0; round < 8; ++round) { // repeats, since components may change more sizes in OnResized
        Layout::Run(*this);
        std::vector<Component*> resized;
        for (Node* node : std::exchange(movedNodes, {})) {
            const Vec2 size = node->Size();
            if (!node->activeInTree || (size.x == node->reportedSize.x && size.y == node->reportedSize.y)) continue;
            node->reportedSize = size;
            for (const auto& component : node->components) resized.push_back(component.get());
        }
        if (resized.empty()) return;
        for (Component* component : resized)
            if (component->live) CallHook(*component, "OnResized", [](Component& c) { c.OnResized(); });
    }
}

void Scene::DestroyMarked() {
    while (!nodesToDestroy.empty() || !componentsToDestroy.empty()) {
        for (const auto& component : std::exchange(componentsToDestroy, {})) DestroyNow(component);
        for (const auto& node : std::exchange(nodesToDestroy, {})) DestroyNow(node);
    }
}

void Scene::FreeDestroyed() {
    std::erase_if(movedNodes, [](Node* node) { return node->IsDestroyed(); });
    destroyed.clear();
}

void Scene::UpdateActivity(Node& node) {
    const bool isActive = node.active && node.parent && node.parent->activeInTree;
    if (isActive == node.activeInTree) return;
    std::vector<Component*> affectedComponents;
    const auto mark = [&](this const auto& self, Node& at) -> void {
        at.activeInTree = isActive;
        if (isActive) movedNodes.push_back(&at);
        for (const auto& component : at.components) affectedComponents.push_back(component.get());
        for (const auto& child : at.children)
            if (child->active) self(*child);
    };
    mark(node);
    for (Component* component : affectedComponents) UpdateLive(*component);
}

void Scene::UpdateLive(Component& component) {
    if (component.hasEnded) return;
    const Ref<Node>& node = component.node;
    if (node->activeInTree && !component.created) {
        component.created = true;
        CallHook(component, "OnCreated", [](Component& c) { c.OnCreated(); });
        if (component.hasEnded) return;
    }
    const bool live = component.enabled && component.created && node->activeInTree;
    if (live == component.live) return;
    component.live = live;
    if (live && !component.isListed) {
        component.isListed = true;
        (component.hadFirstFrame ? receivingFrames : awaitingFirstFrame)
            .push_back(std::static_pointer_cast<Component>(component.shared_from_this()));
    }
    if (live)
        CallHook(component, "OnEnabled", [](Component& c) { c.OnEnabled(); });
    else
        CallHook(component, "OnDisabled", [](Component& c) { c.OnDisabled(); });
}

void Scene::RunEndHooks(Component& component) {
    if (component.hasEnded) return;
    component.hasEnded = true;
    if (std::exchange(component.live, false)) CallHook(component, "OnDisabled", [](Component& c) { c.OnDisabled(); });
    if (component.created) CallHook(component, "OnDestroyed", [](Component& c) { c.OnDestroyed(); });
}

void Scene::Remove(Component& component) {
    const auto keptAlive = component.shared_from_this();
    RunEndHooks(component);
    if (Node* node = component.node.Get()) {
        std::erase_if(node->components, [&](const auto& other) { return other.get() == &component; });
        node->RequestLayout();
    }
    component.MarkDestroyed();
    destroyed.push_back(keptAlive);
    MainLoop::Get().DestroyEndedTasks();
}

std::shared_ptr<Node> Scene::Detach(Node& node) {
    auto& siblings = node.parent->children;
    const auto at = std::ranges::find(siblings, &node, [](const auto& child) { return child.get(); });
    auto detached = std::move(*at);
    siblings.erase(at);
    node.parent = nullptr;
    return detached;
}

void Scene::DestroyWithHooks(Node& node) {
    if (node.isBeingDestroyed || node.IsDestroyed()) return;
    const auto keptAlive = node.shared_from_this();
    // Calls OnDisabled and OnDestroyed for all components in a subtree. Returns false if nothing was left to do.
    const auto end = [this](this const auto& self, Node& at) -> bool {
        bool hasEndedAny = !std::exchange(at.isBeingDestroyed, true);
        for (Component* component : at.Components()) {
            hasEndedAny |= !component->hasEnded;
            RunEndHooks(*component);
        }
        for (Node* child : at.Children())
            if (child->parent == &at) hasEndedAny |= self(*child); // skips a child that OnDestroyed has moved away
        return hasEndedAny;
    };
    for (int round = 0; round < 8 && end(node); ++round) {
    } // one round may not suffice, since OnDestroyed may add nodes or components
    node.RequestLayout();
    if (node.parent) Detach(node);
    MarkEnded(node);
    destroyed.push_back(keptAlive);
    MainLoop::Get().DestroyEndedTasks();
}

void Scene::MarkEnded(Node& node) {
    node.MarkDestroyed();
    node.activeInTree = false;
    for (const auto& component : node.components) {
        component->hasEnded = true;
        component->MarkDestroyed();
    }
    for (const auto& child : node.children) MarkEnded(*child);
}

} // namespace platform
