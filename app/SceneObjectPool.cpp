#include "app/SceneObjectPool.h"

#include "platform/core/Log.h"
#include "platform/scene/Canvas.h"

namespace client {

using platform::Node;

/// Added to each node of a pool. Stores to which pool the node belongs, and whether the node is free.
class SceneObjectPool::Item : public platform::Component {
public:
    SceneObjectPool* pool = nullptr;
    bool isInPool = false;
};

SceneObjectPool::SceneObjectPool(Node& objectTemplate, int initialSize, Node& parent, PoolBehaviour poolBehaviour)
    : objectTemplate(objectTemplate), parent(parent), poolBehaviour(poolBehaviour) {
    for (int i = 0; i < initialSize; ++i) Create();
}

SceneObjectPool::~SceneObjectPool() {
    for (const auto& item : poolItems)
        if (item) item->pool = nullptr;
}

SceneObjectPool::Item& SceneObjectPool::Create() {
    Item& item = platform::Copy(*objectTemplate).Add<Item>();
    item.pool = this;
    poolItems.emplace_back(item);
    Return(item);
    return item;
}

void SceneObjectPool::Return(Item& item) {
    item.node->SetParent(parent.Get());
    Show(item, false);
    item.isInPool = true;
}

void SceneObjectPool::Show(Item& item, bool isShown) const {
    if (poolBehaviour == PoolBehaviour::SceneObject) return item.node->SetActive(isShown);
    auto& group = item.node->GetOrAdd<platform::OpacityGroup>();
    group.opacity = isShown ? 1 : 0;
    group.interactable = group.blocksTouches = isShown;
}

Node& SceneObjectPool::GetObject(Node* newParent, bool* instantiated) {
    // Removes copies that were destroyed with their screen.
    std::erase_if(poolItems, [](const auto& item) { return !item; });
    const auto free = std::ranges::find_if(poolItems, [](const auto& item) { return item->isInPool; });
    if (instantiated) *instantiated = free == poolItems.end();
    Item& item = free == poolItems.end() ? Create() : **free;
    Show(item, true);
    item.isInPool = false;
    if (newParent) item.node->SetParent(newParent);
    return *item.node;
}

void SceneObjectPool::ReturnAllObjectsToPool() {
    for (const auto& item : poolItems)
        if (item) Return(*item);
}

void SceneObjectPool::ReturnObjectToPool(Node& sceneObject) {
    Item* item = sceneObject.Get<Item>();
    if (item && item->pool)
        item->pool->Return(*item);
    else
        logger.Warn("{} does not belong to a pool", sceneObject.Path());
}

void SceneObjectPool::ReturnChildObjectsToPool(Node& parent) {
    for (Node* child : parent.Children() | std::views::reverse) ReturnObjectToPool(*child);
}

Node& SceneObjectPool::CreatePoolContainer(Node* containerParent, std::string name) {
    Node& container = Node::Create(std::move(name), containerParent);
    container.SetActive(false);
    return container;
}

} // namespace client
