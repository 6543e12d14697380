#include "ui/AnimatorPlayComponent.h"

namespace client {

void AnimatorPlayComponent::Describe(platform::Description& d) {
    d.Optional<&AnimatorPlayComponent::Animator, &AnimatorPlayComponent::AnimationState,
               &AnimatorPlayComponent::PlayAutomatically>();
    d.Optional<&AnimatorPlayComponent::Play, &AnimatorPlayComponent::Stop>();
}

void AnimatorPlayComponent::OnEnabled() {
    if (PlayAutomatically) Play();
}

void AnimatorPlayComponent::Play() {
    if (!Animator) Animator = node->Get<platform::AnimationPlayer>();
    if (!Animator) return;
    Animator->SetEnabled(true);
    Animator->Play(AnimationState);
}

void AnimatorPlayComponent::Stop() {
    if (!Animator) return;
    Animator->Stop();
    Animator->SetEnabled(false);
}

void AutoToggleHack::Describe(platform::Description& d) {
    d.Bind<&AutoToggleHack::TargetComponent>();
    d.Optional<&AutoToggleHack::DoToggle>();
}

void AutoToggleHack::DoToggle() {
    if (!TargetComponent) return;
    TargetComponent->SetEnabled(false);
    platform::MainLoop::Get().AtNextFrame([target = TargetComponent] {
        if (target) target->SetEnabled(true);
    });
}

} // namespace client
