#include "ui/widgets/AnimatedTextLabel.h"

#include "platform/scene/Description.h"

namespace client {

namespace {
constexpr float maxTotalDelay = .6f; // maximum delay of the last letter, in seconds
}

void AnimatedTextLabel::Describe(platform::Description& d) {
    TextLabel::Describe(d);
    d.Optional<&AnimatedTextLabel::beginOnStart, &AnimatedTextLabel::letterDelay, &AnimatedTextLabel::letterDuration,
               &AnimatedTextLabel::startOffset, &AnimatedTextLabel::startScale, &AnimatedTextLabel::ease>();
}

void AnimatedTextLabel::OnFirstFrame() {
    if (beginOnStart) PlayImmediate();
}

void AnimatedTextLabel::TriggerAnimIfRelevant() {
    if (beginOnStart) return;
    ResetAnimation(); // hides the letters, since otherwise the whole text would be visible for one frame
    platform::MainLoop::Get().AtEndOfFrame([self = platform::Ref(this)] {
        if (self) self->PlayImmediate();
    });
}

void AnimatedTextLabel::ResetAnimation() {
    if (beginOnStart) return;
    playing.Stop();
    time = 0;
}

void AnimatedTextLabel::SkipAnimation() {
    if (beginOnStart) return Finish();
    platform::MainLoop::Get().AtEndOfFrame([self = platform::Ref(this)] {
        if (self) self->Finish();
    });
}

void AnimatedTextLabel::Finish() {
    playing.Stop();
    time.reset();
}

void AnimatedTextLabel::PlayImmediate() {
    playing.Stop();
    const auto letters = float(Layout().Characters().size());
    step = std::min(letterDelay, maxTotalDelay / std::max(1.f, letters));
    const float length = step * letters + letterDuration;
    time = 0;
    playing = TweenValue(
                  *this, [] { return 0.f; }, [this](float seconds) { time = seconds; }, length,
                  {platform::Seconds(length), platform::Ease::Linear})
                  .OnComplete([this] { time.reset(); });
}

platform::Text::LetterPose AnimatedTextLabel::PoseOf(int letter) const {
    const float progress = std::clamp((*time - step * float(letter)) / letterDuration, 0.f, 1.f);
    const auto easedProgress = float(ease.At(progress));
    return {startOffset * (1 - easedProgress), startScale + (1 - startScale) * easedProgress,
            std::min(1.f, progress * 2)};
}

} // namespace client
