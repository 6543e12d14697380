#pragma once

#include "app/util/TimeFormat.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Counts down to something, once a second: `label->Show({.End = offerEnds, .TextKey = "shop_ends_in", .OnEnd = …});`
class TimeLeftLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class EndText { Nothing, Zeros, LastText };
    struct Countdown {
        platform::Time End;
        /// Key of a General text with {time} or {timeRemaining}; empty for the time alone.
        std::string TextKey = {};
        std::string (*Format)(TimeSpan) = &FormatTimeDigital;
        EndText AtEnd = EndText::Zeros;
        /// Called once when the end is reached; immediately if it has already passed.
        std::function<void()> OnEnd = {};
    };
    void Show(Countdown countdown);
    void Stop() { activeCountdown.reset(); }
    /// A format for long times: the two largest units, in words.
    static std::string TwoParts(TimeSpan timeLeft);

private:
    void OnFrame() override;
    void Render(TimeSpan timeLeft);

    platform::Ref<platform::Text> Label;
    std::optional<Countdown> activeCountdown;
    std::int64_t lastSeconds = -1;
};

} // namespace client
