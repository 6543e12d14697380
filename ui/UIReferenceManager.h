#pragma once

#include "app/UpdateManager.h"
#include "platform/draw/Graphic.h"

namespace client {

/// Remembers which graphics show which downloaded picture, and lets go of pictures that nobody shows any more.
class UIReferenceManager : public IUpdateable {
public:
    void Track(platform::Graphic& graphic, const std::string& imageCacheKey);

    /// Forgets a picture; set by the cache that holds them.
    std::function<void(const std::string& imageCacheKey)> RemoveImageFromCache;

    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }

private:
    std::map<std::string, std::vector<platform::Ref<platform::Graphic>>> shownBy; // by cache key
};

} // namespace client
