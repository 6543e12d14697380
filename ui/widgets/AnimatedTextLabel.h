#pragma once

#include "platform/motion/Tween.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// A text whose letters come in one after another: when it appears, or when code says so.
class AnimatedTextLabel : public TextLabel {
public:
    static void Describe(platform::Description& d);

    /// At the end of the frame, when it does not play by itself.
    void TriggerAnimIfRelevant() override;
    /// Before its first letter, when it does not play by itself.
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
    platform::Vec2 comeFrom{0, -40};
    float startScale = .4f;
    platform::Curve ease = platform::Ease::OutBack;

    std::optional<float> time; // in seconds from the start; none while all letters stand
    float step = 0;            // between two letters
    platform::Tween playing;
};

} // namespace client
