#include "app/AssetManager.h"

#include "platform/core/Log.h"
#include "platform/draw/Pictures.h"
#include "platform/scene/Assets.h"

namespace client {

namespace {

void Find(const std::string& path, platform::Node*& asset) { asset = platform::Assets::Get().Template(path); }
void Find(const std::string& path, AssetManager::Picture& asset) {
    asset = platform::FindPicture(path).value_or(nullptr);
}

constexpr const char* TypeNameOf(const platform::Node*) { return "layout"; }
constexpr const char* TypeNameOf(const AssetManager::Picture&) { return "picture"; }

} // namespace

template <class T> T AssetManager::Load(const std::string& path, const std::string& bundleId, bool shouldCache) {
    if (!bundleId.empty()) {
        logger.Error("Bundled assets not supported yet for path {} bundle{}", path, bundleId);
        return {};
    }
    if (const auto cached = loadedObjects.find(path); cached != loadedObjects.end()) {
        if (const T* asset = std::get_if<T>(&cached->second)) return *asset;
        logger.Error("Failed cast asset at path {} - asset was {} and cannot be cast to {}", path,
                     std::visit([](const auto& asset) { return TypeNameOf(asset); }, cached->second), TypeNameOf(T()));
        return {};
    }
    T asset{};
    Find(path, asset);
    if (!asset)
        logger.Error("Failed to load asset at path {}", path);
    else if (shouldCache)
        loadedObjects[path] = asset;
    return asset;
}

platform::Node* AssetManager::LoadAsset(const std::string& path, const std::string& bundleId, bool shouldCache) {
    return Load<platform::Node*>(path, bundleId, shouldCache);
}

AssetManager::Picture AssetManager::LoadPicture(const std::string& path, const std::string& bundleId,
                                                bool shouldCache) {
    return Load<Picture>(path, bundleId, shouldCache);
}

platform::Node* AssetManager::CreateAsset(const std::string& path, const std::string& bundleId, bool shouldCache) {
    const platform::Node* original = LoadAsset(path, bundleId, shouldCache);
    return original ? &Copy(*original, nullptr) : nullptr;
}

platform::Node* AssetManager::CreateAsset(const game::AssetRef& asset, bool shouldCache) {
    return CreateAsset(asset.path(), asset.bundle_id(), shouldCache);
}

} // namespace client
