#include "ui/widgets/ProgressBar.h"

#include "app/util/Culture.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

void ProgressBar::Describe(platform::Description& d) {
    d.Bind<&ProgressBar::progressBar>();
    d.Optional<&ProgressBar::progressBarText, &ProgressBar::minProgressBarWidth, &ProgressBar::minProgressBarHeight,
               &ProgressBar::fillVertically>();
}

void ProgressBar::Setup(int cur, int total, std::optional<game::LocalizationKey> key) {
    curSetValue = cur;
    curSetTotal = total;
    progressLocKey = std::move(key);
    SetProgressBarFill(ShareOf(cur));
    SetProgressText(cur, total);
}

float ProgressBar::LengthFor(float share) const {
    const platform::Vec2 whole = progressBar->Parent()->Size();
    share = std::clamp(share, 0.f, 1.f);
    return fillVertically ? std::max(share * whole.y, minProgressBarHeight)
                          : std::max(share * whole.x, minProgressBarWidth);
}

void ProgressBar::SetProgressBarFill(float share) {
    const platform::Vec2 now = progressBar->Size();
    progressBar->SetSize(fillVertically ? platform::Vec2{now.x, LengthFor(share)}
                                        : platform::Vec2{LengthFor(share), now.y});
    progressBar->SetActive(share > 0); // the least size is for what has begun
}

void ProgressBar::SetProgressText(int cur, int total) {
    if (!progressBarText) return;
    progressBarText->SetText(progressLocKey
                                 ? Loc::alize(progressLocKey->sheet(), progressLocKey->key(),
                                              {{"numerator", FormatNumber(cur)}, {"denominator", FormatNumber(total)}})
                                 : fmt::format("{}/{}", cur, total));
}

platform::Task<void> ProgressBar::AnimateProgressBar(int toValue, platform::Seconds duration, platform::Seconds delay) {
    const platform::Ref self(this);
    progressBar->SetActive(true);
    const float length = LengthFor(ShareOf(toValue));
    const platform::Timing timing{.length = duration, .ease = platform::Ease::OutQuad, .delay = delay};
    const platform::Tween growth = fillVertically ? platform::HeightTo(*progressBar, length, timing)
                                                  : platform::WidthTo(*progressBar, length, timing);

    // Long movements show the new number about half-way, short ones at once.
    co_await platform::Wait(std::chrono::seconds(int(duration.count() * .5)));
    if (!self) co_return;
    SetProgressText(toValue, curSetTotal);
    co_await growth;
    if (!self) co_return;
    curSetValue = toValue;
    SetProgressBarFill(ShareOf(toValue));
    SetProgressText(toValue, curSetTotal);
}

} // namespace client
