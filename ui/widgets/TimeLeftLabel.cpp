#include "ui/widgets/TimeLeftLabel.h"

#include "app/TimeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "ui/SafeSetExtensions.h"

namespace client {

static bool isCallingOnEnd = false; // true while the OnEnd callback of any label is running

/// Returns the label that the layout has assigned. If there is none, returns the text component of the node itself.
static platform::Text* TextOf(const platform::Ref<platform::Text>& named, const platform::Node& node) {
    return named ? named.Get() : node.Get<platform::Text>();
}

void TimeLeftLabel::Describe(platform::Description& d) { d.Optional<&TimeLeftLabel::Label>(); }

void TimeLeftLabel::Show(Countdown countdown) {
    // Long times are shown in a smaller font, so that they do not overlap other texts.
    platform::Text* text = TextOf(Label, *node);
    if (text && text->GetStyle().smallest <= 0) text->SetSmallest(28);
    activeCountdown = std::move(countdown);
    // A countdown that starts when another one ends lasts at least a second. Otherwise, countdowns that have already
    // ended could start each other in an endless loop.
    if (isCallingOnEnd)
        activeCountdown->End = std::max(activeCountdown->End, GameTime::Now() + std::chrono::seconds(1));
    lastSeconds = -1;
    OnFrame();
}

void TimeLeftLabel::OnFrame() {
    if (!activeCountdown) return;
    const TimeSpan timeLeft = activeCountdown->End - GameTime::Now();
    if (timeLeft <= TimeSpan::zero()) {
        // Cleared before OnEnd is called, since that may start the next countdown.
        const Countdown finished = *std::exchange(activeCountdown, std::nullopt);
        if (finished.AtEnd == EndText::Nothing) SafeSetText(TextOf(Label, *node), "");
        if (finished.AtEnd == EndText::Zeros) {
            activeCountdown = finished;
            Render(TimeSpan::zero());
            activeCountdown.reset();
        }
        const ReentrancyGuard guard(isCallingOnEnd);
        if (finished.OnEnd) finished.OnEnd();
        return;
    }
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(timeLeft).count();
    if (std::exchange(lastSeconds, seconds) != seconds) Render(std::chrono::seconds(seconds));
}

std::string TimeLeftLabel::TwoParts(TimeSpan timeLeft) { return FormatTimeLeft(timeLeft, 2); }

void TimeLeftLabel::Render(TimeSpan timeLeft) {
    std::string time = activeCountdown->Format(timeLeft);
    // If there is no time to show, the label is empty, instead of showing only " left".
    SafeSetText(TextOf(Label, *node),
                activeCountdown->TextKey.empty() || time.empty()
                    ? time
                    : Loc::alize(game::General, activeCountdown->TextKey, {{"time", time}, {"timeRemaining", time}}));
}

} // namespace client
