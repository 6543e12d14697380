#include "ui/widgets/TimeLeftLabel.h"

#include "app/TimeManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void TimeLeftLabel::Describe(platform::Description& d) { d.Optional<&TimeLeftLabel::Label>(); }

void TimeLeftLabel::Show(Countdown countdown) {
    shown = std::move(countdown);
    lastSeconds = -1;
    OnFrame();
}

void TimeLeftLabel::OnFrame() {
    if (!shown) return;
    const TimeSpan left = shown->End - GameTime::Now();
    if (left <= TimeSpan::zero()) {
        const Countdown over = *std::exchange(shown, std::nullopt); // what it calls may start the next one
        if (over.Then == Afterwards::Nothing) SafeSetText(Label ? Label.Get() : node->Get<platform::Text>(), "");
        if (over.Then == Afterwards::Zeros) {
            shown = over;
            Render(TimeSpan::zero());
            shown.reset();
        }
        if (over.OnOver) over.OnOver();
        return;
    }
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(left).count();
    if (std::exchange(lastSeconds, seconds) != seconds) Render(std::chrono::seconds(seconds));
}

std::string TimeLeftLabel::TwoParts(TimeSpan left) {
    using namespace std::chrono;
    // Neighbours only: a day and a second are a day.
    if (left >= days(1)) return FormatTime(floor<hours>(left), 2);
    return FormatTime(left >= hours(1) ? floor<minutes>(left) : left, 2);
}

void TimeLeftLabel::Render(TimeSpan left) {
    std::string time = shown->Format(left);
    SafeSetText(Label ? Label.Get() : node->Get<platform::Text>(),
                shown->TextKey.empty()
                    ? time
                    : Loc::alize(game::General, shown->TextKey, {{"time", time}, {"timeRemaining", time}}));
}

} // namespace client
