#pragma once

#include "platform/motion/Tween.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// A text whose letters appear one after another, automatically or on demand.
class AnimatedTextLabel : public TextLabel {
public:
    static void Describe(platform::Description& d);

    /// Plays the animation at the end of the frame, unless it plays automatically.
    void TriggerAnimIfRelevant() override;
    /// Hides all letters, unless the animation plays automatically.
    void ResetAnimation();
    void SkipAnimation();
    void PlayImmediate();

private:
    void OnFirstFrame() override;
    bool HasMovingLetters() const override { return time.has_value(); }
    LetterPose PoseOf(int letter) const override;
    void Finish();

    bool beginOnStart = true;
    float letterDelay = .04f, letterDuration = .35f; // seconds
    platform::Vec2 startOffset{0, -40};
    float startScale = .4f;
    platform::Curve ease = platform::Ease::OutBack;

    std::optional<float> time; // seconds since the start; none without an animation
    float step = 0;            // seconds between two letters
    platform::Tween playing;
};

} // namespace client
