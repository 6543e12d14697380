#include "ui/UIReferenceManager.h"

namespace client {

void UIReferenceManager::Track(platform::Graphic& graphic, const std::string& imageCacheKey) {
    if (!imageCacheKey.empty()) shownBy[imageCacheKey].push_back(graphic);
}

void UIReferenceManager::Update() {
    std::erase_if(shownBy, [&](const auto& picture) {
        const auto& [key, graphics] = picture;
        const bool isGone = std::ranges::none_of(graphics, [](const auto& graphic) { return bool(graphic); });
        if (isGone && RemoveImageFromCache) RemoveImageFromCache(key);
        return isGone;
    });
}

} // namespace client
