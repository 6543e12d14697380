#include "ui/widgets/ProgressBar.h"

#include "app/util/Culture.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

void ProgressBar::Describe(platform::Description& d) {
    d.Bind<&ProgressBar::progressBar>();
    d.Optional<&ProgressBar::progressBarText, &ProgressBar::minProgressBarWidth, &ProgressBar::minProgressBarHeight,
               &ProgressBar::fillVertically>();
    d.OptionalAs<&ProgressBar::curSetValue>("value");
    d.OptionalAs<&ProgressBar::curSetTotal>("total");
}

void ProgressBar::OnCreated() {
    if (!shownFraction && curSetTotal) Setup(curSetValue, curSetTotal);
}

/// Sets the length again, since it may have been set before the layout knew the bar's size.
void ProgressBar::OnResized() {
    if (shownFraction && !growth.IsRunning()) SetProgressBarFill(*shownFraction);
}

void ProgressBar::Setup(int cur, int total, std::optional<game::LocalizationKey> key) {
    CancelTasks(std::array<platform::Object*, 1>{this}); // stops animations that are still running
    growth.Stop();
    curSetValue = cur;
    curSetTotal = total;
    progressLocKey = std::move(key);
    SetProgressBarFill(FractionOf(cur));
    SetProgressText(cur, total);
}

float ProgressBar::LengthFor(float fraction) const {
    const platform::Vec2 parentSize = progressBar->Parent()->Size();
    fraction = std::clamp(fraction, 0.f, 1.f);
    return fillVertically ? std::max(fraction * parentSize.y, minProgressBarHeight)
                          : std::max(fraction * parentSize.x, minProgressBarWidth);
}

void ProgressBar::SetProgressBarFill(float fraction) {
    shownFraction = fraction;
    const platform::Vec2 now = progressBar->Size();
    progressBar->SetSize(fillVertically ? platform::Vec2{now.x, LengthFor(fraction)}
                                        : platform::Vec2{LengthFor(fraction), now.y});
    progressBar->SetActive(fraction > 0); // an empty bar is hidden, since it would otherwise have the minimum size
}

void ProgressBar::SetProgressText(int cur, int total) {
    if (!progressBarText) return;
    progressBarText->SetText(progressLocKey
                                 ? Loc::alize(progressLocKey->sheet(), progressLocKey->key(),
                                              {{"numerator", FormatNumber(cur)}, {"denominator", FormatNumber(total)}})
                                 : fmt::format("{}/{}", cur, total));
}

platform::Task<void> ProgressBar::AnimateProgressBar(int toValue, platform::Seconds duration, platform::Seconds delay) {
    progressBar->SetActive(true);
    const float length = LengthFor(FractionOf(toValue));
    const platform::Timing timing{.length = duration, .ease = platform::Ease::OutQuad, .delay = delay};
    const platform::Tween growing =
        fillVertically ? HeightTo(*progressBar, length, timing) : WidthTo(*progressBar, length, timing);
    growth = growing;

    // The number changes about half-way through the animation. For an animation shorter than two seconds, it changes
    // immediately, since the time is rounded down to whole seconds.
    co_await platform::Wait(std::chrono::seconds(int(duration.count() * .5)));
    SetProgressText(toValue, curSetTotal);
    co_await growing;
    curSetValue = toValue;
    SetProgressBarFill(FractionOf(toValue));
    SetProgressText(toValue, curSetTotal);
}

} // namespace client
