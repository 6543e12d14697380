#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Shows progress towards a total, as a bar and a text.
class ProgressBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Sets the progress. The default text is "7/10". The text of `progressLocKey` may contain {numerator} and
    /// {denominator}.
    void Setup(int cur, int total, std::optional<game::LocalizationKey> progressLocKey = {});
    /// Animates the bar. Value() changes when the animation ends.
    platform::Task<void> AnimateProgressBar(int toValue, platform::Seconds duration, platform::Seconds delay = {});

    // --- Parts of the animation, for callers that time it themselves.
    void SetProgressBarFill(float fraction);
    void SetProgressText(int cur, int total);
    void SetValue(int value) { curSetValue = value; }
    void SetTotal(int total) { curSetTotal = total; }
    int Value() const { return curSetValue; }
    int Total() const { return curSetTotal; }

protected:
    platform::Ref<platform::Text> progressBarText;

private:
    void OnCreated() override;
    void OnResized() override;
    float FractionOf(int value) const { return curSetTotal == 0 ? 0 : float(value) / float(curSetTotal); }
    /// Returns the length of the filled part, in the direction in which the bar grows.
    float LengthFor(float fraction) const;

    platform::Ref<platform::Node> progressBar;
    float minProgressBarWidth = 0, minProgressBarHeight = 0;
    bool fillVertically = false;

    int curSetValue = 0, curSetTotal = 0; // a layout may set the initial values
    std::optional<game::LocalizationKey> progressLocKey;
    std::optional<float> shownFraction;
    platform::Tween growth;
};

} // namespace client
