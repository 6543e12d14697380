#include "ui/widgets/AnimatorEvent.h"

namespace client {

void AnimatorEvent::OnCreated() {
    node->GetOrAdd<platform::AnimationPlayer>().event.Add(*this, [this](const std::string& action) {
        if (OnEventCallback) OnEventCallback(action);
    });
}

void AnimatorEvent::Play(std::string_view animName) { node->GetOrAdd<platform::AnimationPlayer>().Play(animName); }

} // namespace client
