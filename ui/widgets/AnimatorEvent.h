#pragma once

#include "platform/motion/AnimationPlayer.h"

namespace client {

/// Plays the animations of its node by name, and forwards their events.
class AnimatorEvent : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Play(std::string_view animName);
    std::function<void(const std::string& action)> OnEventCallback;

private:
    void OnCreated() override;
};

} // namespace client
