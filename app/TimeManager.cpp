#include "app/TimeManager.h"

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

TimeManager::TimeManager() : syncTime(platform::UtcClock::now()), synchronizedTime(RealTime()) {
    SetGameTime(syncTime);
}

void TimeManager::SetGameTime(Time time) {
    gameTime = time;
    localTime = time + UtcOffset(time);
}

std::expected<void, std::string> TimeManager::Synchronize(std::string_view timeInNanoSeconds) {
    const auto parsed = ParseNumber<std::int64_t>(timeInNanoSeconds);
    if (!parsed) return std::unexpected(fmt::format("not a time in nanoseconds: \"{}\"", timeInNanoSeconds));
    syncTime = platform::UnixEpoch + duration_cast<TimeSpan>(nanoseconds(*parsed));
    synchronizedTime = RealTime();
    hasBeenSynchronized = true;
    SetGameTime(syncTime);
    LoadTimeOffset();
    return {};
}

void TimeManager::Update() {
    SetGameTime(hasBeenSynchronized ? syncTime + round<TimeSpan>(RealTime() - synchronizedTime)
                                    : platform::UtcClock::now());
}

void TimeManager::LoadTimeOffset() { timeOffset = seconds(Preferences().GetInt(timeOffsetSecondsKey)); }

TimeSpan TimeManager::GetTimeOffset() {
    LoadTimeOffset();
    return timeOffset;
}

void TimeManager::SetTimeOffset(TimeSpan offset) {
    Preferences().SetInt(timeOffsetSecondsKey, int(duration_cast<seconds>(offset).count()));
    Preferences().Save();
    LoadTimeOffset();
    RaiseViewEvent(game::TimeOffsetViewEvent());
}

Time GameTime::Now() { return ServiceLocator::Time->GameTime(); }
Time GameTime::NowLocal() { return ServiceLocator::Time->LocalTime(); }
Time GameTime::NowToday() { return GetStartOfDay(NowLocal()); }

} // namespace client
