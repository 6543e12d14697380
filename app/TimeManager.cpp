#include "app/TimeManager.h"

#include "app/GameConstants.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "app/ViewEventBus.h"
#include "platform/core/Dates.h"
#include "platform/devices/Devices.h"

using namespace std::chrono;

namespace client {

namespace {

constexpr std::string_view timeOffsetSecondsKey = "TimeOffsetSeconds";

platform::Preferences& Preferences() { return platform::Devices::Get().store.preferences; }
platform::Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

} // namespace

TimeManager::TimeManager() : serverTimeAtSync(platform::UtcClock::now()), realTimeAtSync(RealTime()) {
    SetGameTime(serverTimeAtSync);
    LoadTimeOffset();
}

void TimeManager::SetGameTime(Time time) {
    gameTime = time;
    localTime = ToLocalTime(time);
}

std::expected<void, std::string> TimeManager::Synchronize(std::string_view timeInNanoSeconds) {
    const auto parsed = ParseNumber<std::int64_t>(timeInNanoSeconds);
    if (!parsed) return std::unexpected(fmt::format("not a time in nanoseconds: \"{}\"", timeInNanoSeconds));
    serverTimeAtSync = platform::UnixEpoch + duration_cast<TimeSpan>(nanoseconds(*parsed));
    realTimeAtSync = RealTime();
    hasBeenSynchronized = true;
    SetGameTime(serverTimeAtSync);
    LoadTimeOffset();
    return {};
}

void TimeManager::Update() {
    SetGameTime(hasBeenSynchronized ? serverTimeAtSync + round<TimeSpan>(RealTime() - realTimeAtSync)
                                    : platform::UtcClock::now());
}

/// Loads the offset by which developers have shifted the game's clock. Release builds always use 0.
void TimeManager::LoadTimeOffset() {
    timeOffset = seconds(GameConstants::IsReleaseBuild ? 0 : Preferences().GetInt(timeOffsetSecondsKey));
}

TimeSpan TimeManager::GetTimeOffset() {
    LoadTimeOffset();
    return timeOffset;
}

void TimeManager::SetTimeOffset(TimeSpan offset) {
    constexpr std::int64_t maxSeconds = std::numeric_limits<int>::max();
    const std::int64_t wholeSeconds = duration_cast<seconds>(offset).count();
    Preferences().SetInt(timeOffsetSecondsKey, int(std::clamp(wholeSeconds, -maxSeconds, maxSeconds)));
    Preferences().Save();
    LoadTimeOffset();
    RaiseViewEvent(game::TimeOffsetViewEvent());
}

Time GameTime::Now() { return ServiceLocator::Time->GameTime(); }
Time GameTime::NowLocal() { return ServiceLocator::Time->LocalTime(); }
Time GameTime::NowToday() { return GetStartOfDay(NowLocal()); }

} // namespace client
