#pragma once

#include "platform/motion/Tween.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// A text whose letters appear one after another. The animation starts automatically or with TriggerAnimIfRelevant.
class AnimatedTextLabel : public TextLabel {
public:
    static void Describe(platform::Description& d);

    /// Starts the animation at the end of the frame. Does nothing if the label plays it automatically.
    void TriggerAnimIfRelevant() override;
    /// Hides all letters. Does nothing if the label plays the animation automatically.
    void ResetAnimation();
    void SkipAnimation();
    void PlayImmediate();

private:
    void OnFirstFrame() override;
    bool HasMovingLetters() const override { return time.has_value(); }
    LetterPose PoseOf(int letter) const override;
    void Finish();

    bool beginOnStart = true;
    /// In seconds.
    float letterDelay = .04f, letterDuration = .35f;
    platform::Vec2 startOffset{0, -40};
    float startScale = .4f;
    platform::Curve ease = platform::Ease::OutBack;

    std::optional<float> time; // seconds since the animation started; none if it is not running
    float step = 0;            // seconds between two letters of the current text
    platform::Tween playing;
};

} // namespace client
