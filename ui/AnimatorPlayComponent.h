#pragma once

#include "platform/motion/AnimationPlayer.h"
#include "platform/scene/Description.h"

namespace client {

/// Plays one state of an animation while it is switched on.
class AnimatorPlayComponent : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    void Stop();

    platform::Ref<platform::AnimationPlayer> Animator; // empty: the one on this node
    std::string AnimationState = "Idle";
    bool PlayAutomatically = false;

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
};

/// Switches a component off and, in the next frame, on again, so that it begins anew.
class AutoToggleHack : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void DoToggle();

private:
    platform::Ref<platform::Component> TargetComponent;
};

} // namespace client
