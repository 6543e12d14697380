#include "ui/UIReferenceManager.h"

namespace client {

void UIReferenceManager::Track(platform::Graphic& graphic, const std::string& imageCacheKey) {
    if (!imageCacheKey.empty()) graphicsByImageKey[imageCacheKey].push_back(graphic);
}

void UIReferenceManager::Track(platform::Graphic& graphic, std::shared_ptr<const platform::Texture> texture) {
    if (texture) graphicsByTexture[std::move(texture)].push_back(graphic);
}

void UIReferenceManager::Update() {
    const auto isGone = [](const Graphics& graphics) {
        return std::ranges::none_of(graphics, [](const auto& graphic) { return bool(graphic); });
    };
    std::erase_if(graphicsByTexture, [&](const auto& picture) { return isGone(picture.second); });
    std::erase_if(graphicsByImageKey, [&](const auto& picture) {
        const auto& [key, graphics] = picture;
        if (!isGone(graphics)) return false;
        if (RemoveImageFromCache) RemoveImageFromCache(key);
        return true;
    });
}

} // namespace client
