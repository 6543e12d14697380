#include "platform/scene/Component.h"

#include "platform/core/Log.h"
#include "platform/scene/Description.h"
#include "platform/scene/MarkedForDestruction.h"
#include "platform/scene/Scene.h"

namespace platform {

Component::Component() : node(Scene::nodeUnderConstruction) {}
Component::~Component() = default;

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    if (!node) return;
    Scene::Get().UpdateLive(*this);
    node->RequestLayout();
}

const Description& ComponentType::GetDescription() const {
    static std::unordered_map<const ComponentType*, Description> all;
    const auto [entry, isNew] = all.try_emplace(this);
    Description& described = entry->second;
    if (isNew) describe(described);
    return described;
}

namespace {
auto& Registry() {
    static std::map<std::string, const ComponentType*, std::less<>> types;
    return types;
}
} // namespace

void RegisterComponent(std::string_view name, const ComponentType& type) { Registry()[std::string(name)] = &type; }

const ComponentType* FindComponentType(std::string_view name) {
    const auto found = Registry().find(name);
    return found == Registry().end() ? nullptr : found->second;
}

void Destroy(Ref<Node> node) {
    if (node) Scene::Get().nodesToDestroy.push_back(node);
}
void Destroy(Ref<Component> component) {
    if (component) Scene::Get().componentsToDestroy.push_back(component);
}
bool IsMarkedForDestruction(const Node& node) {
    return std::ranges::any_of(Scene::Get().nodesToDestroy, [&](const auto& doomed) { return doomed == &node; });
}

void DestroyNow(Ref<Node> node) {
    if (node) Scene::Get().DestroyWithHooks(*node);
}
void DestroyNow(Ref<Component> component) {
    if (component) Scene::Get().Remove(*component);
}

} // namespace platform
