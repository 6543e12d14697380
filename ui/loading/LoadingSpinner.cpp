#include "ui/loading/LoadingSpinner.h"

#include "platform/core/MainLoop.h"
#include "platform/motion/Curve.h"
#include "platform/scene/Description.h"

namespace client {

void LoadingSpinner::Describe(platform::Description& d) {
    d.Bind<&LoadingSpinner::Image>();
    d.Optional<&LoadingSpinner::SingleSideSpeed, &LoadingSpinner::ReverseDelay, &LoadingSpinner::MinFill,
               &LoadingSpinner::MaxFill, &LoadingSpinner::RotateSpeed>();
}

void LoadingSpinner::OnEnabled() { startedAt = platform::MainLoop::Get().FrameTime().count(); }

void LoadingSpinner::OnFrame() {
    const auto& loop = platform::MainLoop::Get();
    const double time = loop.FrameTime().count() - startedAt, halfDuration = double(SingleSideSpeed) + ReverseDelay;
    // In the first half of the animation, the ring grows at one end. In the second half, it shrinks at the other end.
    const double timeInHalf = std::fmod(time, halfDuration);
    const bool isPausing = timeInHalf >= SingleSideSpeed,
               isGrowing = (std::fmod(time, 2 * halfDuration) < halfDuration) != isPausing;
    const float sweepProgress =
        isPausing ? 0
                  : float(platform::ApplyEase(platform::Ease::OutQuint, timeInHalf / std::max(.001f, SingleSideSpeed)));

    Image->fillDirection = isGrowing ? platform::FillDirection::Clockwise : platform::FillDirection::CounterClockwise;
    Image->fillAmount =
        isGrowing ? std::lerp(MinFill, MaxFill, sweepProgress) : std::lerp(MaxFill, MinFill, sweepProgress);
    Image->node->SetAngle(Image->node->Angle() + RotateSpeed * float(loop.FrameDelta().count()));
}

} // namespace client
