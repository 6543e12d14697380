#pragma once

#include "app/UpdateManager.h"
#include "platform/draw/Graphic.h"
#include "platform/draw/Texture.h"

namespace client {

/// Tracks which images on screen use downloaded or generated pictures, and releases pictures that are no longer shown.
class UIReferenceManager : public IUpdateable {
public:
    void Track(platform::Graphic& graphic, const std::string& imageCacheKey);
    /// Keeps the texture alive as long as the graphic exists.
    void Track(platform::Graphic& graphic, std::shared_ptr<const platform::Texture> texture);

    /// Called with a picture's key when no graphic shows the picture any more. Removes it from the cache.
    std::function<void(const std::string& imageCacheKey)> RemoveImageFromCache;

    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }

private:
    using Graphics = std::vector<platform::Ref<platform::Graphic>>;
    std::map<std::string, Graphics> graphicsByImageKey; // key: the picture's key in the cache
    std::map<std::shared_ptr<const platform::Texture>, Graphics> graphicsByTexture;
};

} // namespace client
