#include "ui/widgets/TimeLeftLabel.h"

#include "app/TimeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "ui/SafeSetExtensions.h"

namespace client {

static bool isCallingOnOver = false; // true while any label calls OnOver

/// Returns the text that the layout names, else the node's own.
static platform::Text* TextOf(const platform::Ref<platform::Text>& named, const platform::Node& node) {
    return named ? named.Get() : node.Get<platform::Text>();
}

void TimeLeftLabel::Describe(platform::Description& d) { d.Optional<&TimeLeftLabel::Label>(); }

void TimeLeftLabel::Show(Countdown countdown) {
    // "5 h 12 m" is twice as long in some languages. Let it shrink instead of overlapping its neighbours.
    platform::Text* text = TextOf(Label, *node);
    if (text && text->GetStyle().smallest <= 0) text->SetSmallest(28);
    shown = std::move(countdown);
    // OnOver may show the next countdown. If that is over as well, delay its OnOver by a second, so that a wrong clock
    // does not cause an endless loop.
    if (isCallingOnOver) shown->End = std::max(shown->End, GameTime::Now() + std::chrono::seconds(1));
    lastSeconds = -1;
    OnFrame();
}

void TimeLeftLabel::OnFrame() {
    if (!shown) return;
    const TimeSpan left = shown->End - GameTime::Now();
    if (left <= TimeSpan::zero()) {
        const Countdown over = *std::exchange(shown, std::nullopt); // OnOver may start the next one
        if (over.Then == Afterwards::Nothing) SafeSetText(TextOf(Label, *node), "");
        if (over.Then == Afterwards::Zeros) {
            shown = over;
            Render(TimeSpan::zero());
            shown.reset();
        }
        const ReentrancyGuard guard(isCallingOnOver);
        if (over.OnOver) over.OnOver();
        return;
    }
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(left).count();
    if (std::exchange(lastSeconds, seconds) != seconds) Render(std::chrono::seconds(seconds));
}

std::string TimeLeftLabel::TwoParts(TimeSpan left) { return FormatTimeLeft(left, 2); }

void TimeLeftLabel::Render(TimeSpan left) {
    std::string time = shown->Format(left);
    // If the format has no text for zero, show nothing instead of " left" alone.
    SafeSetText(TextOf(Label, *node),
                shown->TextKey.empty() || time.empty()
                    ? time
                    : Loc::alize(game::General, shown->TextKey, {{"time", time}, {"timeRemaining", time}}));
}

} // namespace client
