#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Moves something to a target and back, over and over.
class Bouncer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    /// Back at its origin.
    void Stop();
    void Reset();
    /// From now on it starts and ends where it stands now.
    void SetOrigin();
    /// In its parent, so that it may bounce on a screen that slides.
    platform::Vec3 Origin();
    bool IsPlaying() const { return movement.IsRunning(); }

private:
    void OnEnabled() override { isFresh = true; }
    void OnLateFrame() override; // not before the layout has given everything its place
    platform::Node& Moved() { return Bouncee ? *Bouncee : *node; }

    bool AutoPlay = false;
    platform::Curve ToEase, BackEase;
    platform::Ref<platform::Node> Target, Bouncee;
    float Duration = 0;

    bool isFresh = false; // just came into sight
    std::optional<platform::Vec3> origin;
    platform::Tween movement;
};

} // namespace client
