#pragma once

#include "platform/core/MainLoop.h"
#include "platform/core/Time.h"

#include <expected>
#include <string>
#include <string_view>

namespace client {

using platform::Time;
using platform::TimeSpan;

/// The clock as the clients of the backend see it.
class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    /// With or without the developers' offset.
    virtual Time GetGameTime(bool useTimeOffset) const = 0;
};

/// The one clock of all dated rules. It takes the server's time once at the start and then goes on by the engine's
/// counter, so that setting the device's clock changes nothing. Everyone sees the same time within a frame.
/// Developers can shift it to try out what depends on dates.
class TimeManager : public ITimeProvider {
public:
    /// Follows the device's clock until it is synchronised.
    TimeManager();

    /// Takes the server's time: nanoseconds since 1970 as text.
    std::expected<void, std::string> Synchronize(std::string_view timeInNanoSeconds);
    /// Once per frame, and before a command is stamped.
    void Update();

    Time GameTime() const { return gameTime + timeOffset; }
    /// What a clock on the device's wall would show at that moment.
    Time LocalTime() const { return localTime + timeOffset; }
    bool HasBeenSynchronized() const { return hasBeenSynchronized; }
    Time GetGameTime(bool useTimeOffset) const override { return useTimeOffset ? GameTime() : gameTime; }

    // --- The developers' offset, in whole seconds; the device keeps it.
    TimeSpan TimeOffset() const { return timeOffset; }
    void LoadTimeOffset();
    TimeSpan GetTimeOffset();
    void SetTimeOffset(TimeSpan offset);
    void ResetTimeOffset() { SetTimeOffset(TimeSpan::zero()); }

private:
    void SetGameTime(Time time);

    Time syncTime, gameTime, localTime;
    platform::Seconds synchronizedTime;
    TimeSpan timeOffset{};
    bool hasBeenSynchronized = false;
};

/// Short ways to the game's clock. They need ServiceLocator::Time.
namespace GameTime {
Time Now();
Time NowLocal();
/// Midnight at the start of the local day.
Time NowToday();
} // namespace GameTime

} // namespace client
