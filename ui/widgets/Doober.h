#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A small icon of something that the player has earned. It flies from where it was earned to the counter that shows
/// the player's amount. Instead of an icon, a copy of a widget can fly.
class Doober : public platform::Component {
public:
    static constexpr const char* DefaultAsset = "UI/Doober";

    /// Creates an icon that flies from one node to another. With `autoPlay`, also plays the animation. Returns null if
    /// the icon cannot be created.
    static platform::Task<platform::Ref<Doober>> Spawn(platform::Ref<platform::Node> from,
                                                       platform::Ref<platform::Node> to, bool autoPlay, int iconEtid,
                                                       std::string assetPath = DefaultAsset);
    static platform::Task<platform::Ref<Doober>> SpawnClone(platform::Ref<platform::Node> source,
                                                            platform::Ref<platform::Node> to, bool autoPlay);

    /// Plays the animation and completes shortly before the icon arrives. The icon is destroyed on arrival.
    platform::Task<void> Play();

    static void Describe(platform::Description& d);

private:
    static Doober* Make(const std::string& assetPath, platform::Vec2 from, platform::Vec2 to);
    void FlyIcon();
    void FlyClone();
    /// Moves the icon to the target along a curve, then destroys it.
    void FlyAlongPath(platform::Seconds delay);

    platform::Ref<platform::OpacityGroup> IconGroup;
    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Node> Trail; // shown while the icon flies
    float ScaleDuration = .2f, HoldDelay = .3f, FlyDuration = .5f;
    bool isComplete = false; // layouts can set this, so that Play() does nothing

    platform::Vec2 targetPosition; // target position in world coordinates
    platform::Ref<platform::Node> clone;
    platform::Promise<bool> arrived;
};

} // namespace client
