#pragma once

#include "platform/motion/AnimationPlayer.h"
#include "platform/scene/Description.h"

namespace client {

/// Plays an animation state when Play() is called. With PlayAutomatically, also plays it whenever the component is
/// enabled.
class AnimatorPlayComponent : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    void Stop();

    platform::Ref<platform::AnimationPlayer> Animator; // the AnimationPlayer to use; if empty, the one on this node
    std::string AnimationState = "Idle";
    bool PlayAutomatically = false;

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
};

/// Restarts another component: disables it and enables it again in the next frame.
class AutoToggleHack : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void DoToggle();

private:
    platform::Ref<platform::Component> TargetComponent;
};

} // namespace client
