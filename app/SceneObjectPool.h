#pragma once

#include "platform/scene/Component.h"

#include <string>
#include <vector>

namespace client {

enum class PoolBehaviour {
    SceneObject, ///< copies that are not in use are deactivated
    CanvasGroup, ///< unused copies stay active to keep their layout, but are invisible and ignore touches
};

/// Reuses copies of a template, for screens that often rebuild lists of similar widgets.
class SceneObjectPool {
public:
    /// Creates `initialSize` copies of the template. Copies that are not in use are children of `parent`.
    SceneObjectPool(platform::Node& objectTemplate, int initialSize, platform::Node& parent,
                    PoolBehaviour poolBehaviour = PoolBehaviour::SceneObject);
    ~SceneObjectPool();
    SceneObjectPool(const SceneObjectPool&) = delete;
    SceneObjectPool& operator=(const SceneObjectPool&) = delete;

    /// Returns a visible copy, which becomes a child of `parent` if that is given. `instantiated` receives whether the
    /// copy is new.
    platform::Node& GetObject(platform::Node* parent = nullptr, bool* instantiated = nullptr);
    template <class T> T* GetObject(platform::Node* parent = nullptr, bool* instantiated = nullptr) {
        return GetObject(parent, instantiated).Get<T>();
    }
    void ReturnAllObjectsToPool();

    /// Returns the copy to the pool that created it.
    static void ReturnObjectToPool(platform::Node& sceneObject);
    static void ReturnChildObjectsToPool(platform::Node& parent);
    /// Creates an inactive parent for the copies that are not in use.
    static platform::Node& CreatePoolContainer(platform::Node* containerParent, std::string name);

private:
    class Item;

    Item& Create();
    void Return(Item& item);
    void Show(Item& item, bool isShown) const;

    platform::Ref<platform::Node> objectTemplate, parent;
    std::vector<platform::Ref<Item>> poolItems; // in the order of creation
    PoolBehaviour poolBehaviour;
};

} // namespace client
