#pragma once

#include "app/util/TimeFormat.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Counts down to something, once a second: `label->Show({.End = offerEnds, .TextKey = "shop_ends_in", .OnOver = …});`
class TimeLeftLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class Afterwards { Nothing, Zeros, LastText };
    struct Countdown {
        platform::Time End;
        /// Key of a General text with {time} or {timeRemaining}; empty for the time alone.
        std::string TextKey = {};
        std::string (*Format)(TimeSpan) = &FormatTimeDigital;
        Afterwards Then = Afterwards::Zeros;
        /// Called once when the end is reached; immediately if it has already passed.
        std::function<void()> OnOver = {};
    };
    void Show(Countdown countdown);
    void Stop() { shown.reset(); }
    /// A format for long times: the two largest units, in words.
    static std::string TwoParts(TimeSpan left);

private:
    void OnFrame() override;
    void Render(TimeSpan left);

    platform::Ref<platform::Text> Label;
    std::optional<Countdown> shown;
    std::int64_t lastSeconds = -1;
};

} // namespace client
