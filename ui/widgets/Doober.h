#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A small icon that flies from where something was earned to the counter for it. It can carry a copy of a widget
/// instead.
class Doober : public platform::Component {
public:
    static constexpr const char* DefaultAsset = "UI/Doober";

    /// With `autoPlay`, completes shortly before the icon arrives, so that the counter can start. Returns null if a
    /// node is gone.
    static platform::Task<platform::Ref<Doober>> Spawn(platform::Ref<platform::Node> from,
                                                       platform::Ref<platform::Node> to, bool autoPlay, int iconEtid,
                                                       std::string assetPath = DefaultAsset);
    static platform::Task<platform::Ref<Doober>> SpawnClone(platform::Ref<platform::Node> source,
                                                            platform::Ref<platform::Node> to, bool autoPlay);

    /// Completes shortly before the icon arrives. It is destroyed on arrival.
    platform::Task<void> Play();

    static void Describe(platform::Description& d);

private:
    static Doober* Make(const std::string& assetPath, platform::Vec2 from, platform::Vec2 to);
    void FlyIcon();
    void FlyClone();
    /// Moves the icon up first, then over to the target.
    void FlyAlongPath(platform::Seconds delay);

    platform::Ref<platform::OpacityGroup> IconGroup;
    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Node> Trail; // shown while it flies
    float ScaleDuration = .2f, HoldDelay = .3f, FlyDuration = .5f;
    bool isComplete = false; // Play() does nothing

    platform::Vec2 end; // in world coordinates
    platform::Ref<platform::Node> clone;
    platform::Promise<bool> arrived;
};

} // namespace client
