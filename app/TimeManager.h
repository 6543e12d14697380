#pragma once

#include "platform/core/MainLoop.h"
#include "platform/core/Time.h"

#include <expected>
#include <string>
#include <string_view>

namespace client {

using platform::Time;
using platform::TimeSpan;

class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    /// Returns the time with or without the offset that developers can set for tests.
    virtual Time GetGameTime(bool useTimeOffset) const = 0;
};

/// The clock for all rules that depend on dates.
class TimeManager : public ITimeProvider {
public:
    /// Uses the device's clock until Synchronize is called.
    TimeManager();

    /// Sets the clock to the server's time, a text with the nanoseconds since 1970. Returns an error if the text is not
    /// a number.
    std::expected<void, std::string> Synchronize(std::string_view timeInNanoSeconds);
    /// Updates the time. Called once per frame, and before a command gets its timestamp.
    void Update();

    Time GameTime() const { return gameTime + timeOffset; }
    /// Returns the time in the device's time zone.
    Time LocalTime() const { return localTime + timeOffset; }
    bool HasBeenSynchronized() const { return hasBeenSynchronized; }
    Time GetGameTime(bool useTimeOffset) const override { return useTimeOffset ? GameTime() : gameTime; }

    // --- Developer offset in whole seconds, stored on the device
    TimeSpan TimeOffset() const { return timeOffset; }
    void LoadTimeOffset();
    TimeSpan GetTimeOffset();
    void SetTimeOffset(TimeSpan offset);
    void ResetTimeOffset() { SetTimeOffset(TimeSpan::zero()); }

private:
    void SetGameTime(Time time);

    Time serverTimeAtSync, gameTime, localTime;
    platform::Seconds realTimeAtSync;
    TimeSpan timeOffset{};
    bool hasBeenSynchronized = false;
};

/// Shortcuts to the game's clock. They need ServiceLocator::Time.
namespace GameTime {
Time Now();
Time NowLocal();
/// Returns the midnight at which the current day began, in local time.
Time NowToday();
} // namespace GameTime

} // namespace client
