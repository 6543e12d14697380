#pragma once

#include "app/UpdateManager.h"
#include "platform/draw/Graphic.h"
#include "platform/draw/Texture.h"

namespace client {

/// Remembers which graphics show which picture that was downloaded or made, and lets go of pictures that nobody shows
/// any more.
class UIReferenceManager : public IUpdateable {
public:
    void Track(platform::Graphic& graphic, const std::string& imageCacheKey);
    /// The texture stays until then, though its maker has let go of it.
    void Track(platform::Graphic& graphic, std::shared_ptr<const platform::Texture> texture);

    /// Forgets a picture; set by the cache that holds them.
    std::function<void(const std::string& imageCacheKey)> RemoveImageFromCache;

    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }

private:
    using Graphics = std::vector<platform::Ref<platform::Graphic>>;
    std::map<std::string, Graphics> shownBy; // by cache key
    std::map<std::shared_ptr<const platform::Texture>, Graphics> textures;
};

} // namespace client
