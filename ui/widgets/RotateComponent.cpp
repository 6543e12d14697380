#include "ui/widgets/RotateComponent.h"

#include "platform/motion/Move.h"

namespace client {

void RotateComponent::Describe(platform::Description& d) {
    d.Optional<&RotateComponent::Target, &RotateComponent::PlayAutomatically, &RotateComponent::CounterClockWise,
               &RotateComponent::RotateDuration, &RotateComponent::RotateAmount, &RotateComponent::Play,
               &RotateComponent::Stop>();
}

void RotateComponent::OnEnabled() {
    if (PlayAutomatically) Play();
}

void RotateComponent::Play() {
    Stop(); // stops the previous animation, which would otherwise never end
    turning = RotateBy(
        Target ? *Target : *node, float(CounterClockWise ? RotateAmount : -RotateAmount),
        {.length = platform::Seconds(RotateDuration), .ease = platform::Ease::Linear, .loops = platform::Endless});
}

} // namespace client
