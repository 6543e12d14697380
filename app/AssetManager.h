#pragma once

#include "platform/draw/Texture.h"
#include "platform/scene/Node.h"

#include <map>
#include <variant>

namespace game {
class AssetRef;
}

namespace client {

/// Loads layouts and pictures by the path that code or content names, and copies layouts into the scene. What cannot be
/// had is logged, and null.
class AssetManager {
public:
    using Picture = std::shared_ptr<const platform::Texture>;

    void Init() { loadedObjects.clear(); }

    /// The shared tree, which is not live. There are no downloaded bundles, so that naming one is an error.
    platform::Node* LoadAsset(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    Picture LoadPicture(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    /// A live copy, at the root of the scene.
    platform::Node* CreateAsset(const std::string& path, const std::string& bundleId = {}, bool shouldCache = false);
    platform::Node* CreateAsset(const game::AssetRef& asset, bool shouldCache = false);

private:
    template <class T> T Load(const std::string& path, const std::string& bundleId, bool shouldCache);

    std::map<std::string, std::variant<platform::Node*, Picture>> loadedObjects;
};

} // namespace client
