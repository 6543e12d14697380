#include "ui/widgets/TimeLeftLabel.h"

#include "app/TimeManager.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

static bool isTelling = false; // that an end is reached, and which screen of all does not matter

/// The label's own text where its layout names none.
static platform::Text* TextOf(const platform::Ref<platform::Text>& named, const platform::Node& node) {
    return named ? named.Get() : node.Get<platform::Text>();
}

void TimeLeftLabel::Describe(platform::Description& d) { d.Optional<&TimeLeftLabel::Label>(); }

void TimeLeftLabel::Show(Countdown countdown) {
    // "5 h 12 m" has twice the letters in some languages, and none may run over its neighbours.
    platform::Text* text = TextOf(Label, *node);
    if (text && text->GetStyle().smallest <= 0) text->SetSmallest(28);
    shown = std::move(countdown);
    // Who is told of an end shows what comes next. Is that over as well, he is told a second later: clocks may be
    // wrong, and would have him begin again without end.
    if (isTelling) shown->End = std::max(shown->End, GameTime::Now() + std::chrono::seconds(1));
    lastSeconds = -1;
    OnFrame();
}

void TimeLeftLabel::OnFrame() {
    if (!shown) return;
    const TimeSpan left = shown->End - GameTime::Now();
    if (left <= TimeSpan::zero()) {
        const Countdown over = *std::exchange(shown, std::nullopt); // what it calls may start the next one
        if (over.Then == Afterwards::Nothing) SafeSetText(TextOf(Label, *node), "");
        if (over.Then == Afterwards::Zeros) {
            shown = over;
            Render(TimeSpan::zero());
            shown.reset();
        }
        const BusyScope telling(isTelling);
        if (over.OnOver) over.OnOver();
        return;
    }
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(left).count();
    if (std::exchange(lastSeconds, seconds) != seconds) Render(std::chrono::seconds(seconds));
}

std::string TimeLeftLabel::TwoParts(TimeSpan left) { return FormatTimeLeft(left, 2); }

void TimeLeftLabel::Render(TimeSpan left) {
    std::string time = shown->Format(left);
    // Where zero has no words, " left" alone would say nothing.
    SafeSetText(TextOf(Label, *node),
                shown->TextKey.empty() || time.empty()
                    ? time
                    : Loc::alize(game::General, shown->TextKey, {{"time", time}, {"timeRemaining", time}}));
}

} // namespace client
