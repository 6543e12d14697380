#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Moves a node to a target and back, again and again. The node is `Bouncee`, or by default the component's own node.
class Bouncer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    /// Stops the animation and moves the node back to its origin.
    void Stop();
    void Reset();
    /// Makes the node's current position its origin.
    void SetOrigin();
    /// Returns the position to which the node returns after a bounce, relative to its parent.
    platform::Vec3 Origin();
    bool IsPlaying() const { return movement.IsRunning(); }

private:
    void OnEnabled() override { wasJustEnabled = true; }
    void OnLateFrame() override; // runs late in the frame, after the layout has positioned all nodes
    platform::Node& GetMovedNode() { return Bouncee ? *Bouncee : *node; }

    bool AutoPlay = false;
    platform::Curve ToEase, BackEase;
    platform::Ref<platform::Node> Target, Bouncee;
    float Duration = 0;

    bool wasJustEnabled = false; // the component was enabled in this frame
    std::optional<platform::Vec3> origin;
    platform::Tween movement;
};

} // namespace client
