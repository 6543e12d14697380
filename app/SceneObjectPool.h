#pragma once

#include "platform/scene/Component.h"

#include <string>
#include <vector>

namespace client {

enum class PoolBehaviour {
    SceneObject, ///< copies that wait are switched off
    CanvasGroup, ///< they stay active, but invisible and dead to touches, so that they keep their layout
};

/// Copies of one template, handed out again and again instead of being made anew: for screens that often rebuild lists
/// of like widgets. The earliest copy that is free comes first.
class SceneObjectPool {
public:
    /// Copies that wait do so below the parent.
    SceneObjectPool(platform::Node& objectTemplate, int initialSize, platform::Node& parent,
                    PoolBehaviour poolBehaviour = PoolBehaviour::SceneObject);
    ~SceneObjectPool();
    SceneObjectPool(const SceneObjectPool&) = delete;
    SceneObjectPool& operator=(const SceneObjectPool&) = delete;

    /// Shown, and moved below the parent if there is one. `instantiated` tells whether the copy is new.
    platform::Node& GetObject(platform::Node* parent = nullptr, bool* instantiated = nullptr);
    template <class T> T* GetObject(platform::Node* parent = nullptr, bool* instantiated = nullptr) {
        return GetObject(parent, instantiated).Get<T>();
    }
    void ReturnAllObjectsToPool();

    /// To the pool that made it.
    static void ReturnObjectToPool(platform::Node& sceneObject);
    static void ReturnChildObjectsToPool(platform::Node& parent);
    /// An inactive place for the copies that wait.
    static platform::Node& CreatePoolContainer(platform::Node* containerParent, std::string name);

private:
    class Item;

    Item& Create();
    void Return(Item& item);
    void Show(Item& item, bool isShown) const;

    platform::Ref<platform::Node> objectTemplate, parent;
    std::vector<platform::Ref<Item>> poolItems; // in the order of their making
    PoolBehaviour poolBehaviour;
};

} // namespace client
