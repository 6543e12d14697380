#pragma once

#include "platform/draw/Texture.h"
#include "platform/scene/Node.h"

#include <map>
#include <variant>

namespace game {
class AssetRef;
}

namespace client {

/// Loads layouts and pictures by path, and creates copies of layouts in the scene. Failures are logged and return null.
class AssetManager {
public:
    using Picture = std::shared_ptr<const platform::Texture>;

    void Init() { loadedObjects.clear(); }

    /// Returns the root node of a layout. All callers get the same node, which is a template and not part of the scene.
    /// Asset bundles are not supported, so `bundleId` must be empty.
    platform::Node* LoadAsset(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    Picture LoadPicture(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    /// Creates a copy of a layout at the root of the scene. Returns null if there is no such layout.
    platform::Node* CreateAsset(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    platform::Node* CreateAsset(const game::AssetRef& asset, bool shouldCache = false);

private:
    template <class T> T Load(const std::string& path, const std::string& bundleId, bool shouldCache);

    std::map<std::string, std::variant<platform::Node*, Picture>> loadedObjects;
};

} // namespace client
