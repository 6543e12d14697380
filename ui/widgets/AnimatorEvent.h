#pragma once

#include "platform/motion/AnimationPlayer.h"

namespace client {

/// Plays animations of its node by name, and tells whoever plays them what happens in them.
class AnimatorEvent : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Play(std::string_view animName);
    std::function<void(const std::string& action)> OnEventCallback;

private:
    void OnCreated() override;
};

} // namespace client
