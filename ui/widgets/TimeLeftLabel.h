#pragma once

#include "app/util/TimeFormat.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Shows the time that is left until something ends, updated once a second: `label->Show({.End = offerEnds, .TextKey =
/// "shop_ends_in", .OnEnd = …});`
class TimeLeftLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class EndText { Nothing, Zeros, LastText };
    struct Countdown {
        platform::Time End;
        /// Key of a text in the General sheet that contains {time} or {timeRemaining}. If it is empty, only the time is
        /// shown.
        std::string TextKey = {};
        std::string (*Format)(TimeSpan) = &FormatTimeDigital;
        EndText AtEnd = EndText::Zeros;
        /// Called once when the time has run out. If `End` is already in the past, called immediately.
        std::function<void()> OnEnd = {};
    };
    void Show(Countdown countdown);
    void Stop() { activeCountdown.reset(); }
    /// Formats a time with its two largest units, such as "3d 5h". Can be used as `Format`.
    static std::string TwoParts(TimeSpan timeLeft);

private:
    void OnFrame() override;
    void Render(TimeSpan timeLeft);

    platform::Ref<platform::Text> Label;
    std::optional<Countdown> activeCountdown;
    std::int64_t lastSeconds = -1;
};

} // namespace client
