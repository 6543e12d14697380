#pragma once

#include "platform/core/Object.h"
#include "platform/core/Time.h"
#include "platform/scene/Engine.h"

namespace client {

/// Takes a notification that the device shows while the game is closed. Features that have something to remind of hand
/// theirs over when asked. An empty title is the name of the game.
using ScheduleReminder = std::function<void(platform::Time at, std::string title, std::string body)>;

/// What a feature reminds of. The two names tell analytics what brought the player back.
struct ReminderSource {
    std::string StatsId, StatsAdditional;
    std::function<void(const ScheduleReminder&)> Schedule;
    /// The record of the feature that it leads to, if it leads further than home.
    int Feature = 0;
    /// Whoever comes back later than that is not told any more: it may be over.
    platform::TimeSpan HoldsFor = std::chrono::hours(24);
};

/// Nobody is woken: what falls into the player's night comes in the morning. Within the hour he is still awake.
platform::Time AtDecentHour(platform::Time at, platform::Time now);

/// What the device says while the game is closed. Features add theirs when they register; all is planned anew each time
/// the player leaves.
class LocalNotifManager : public platform::Object {
public:
    explicit LocalNotifManager(platform::Engine&) {}
    static LocalNotifManager& Get() { return platform::Engine::Get().Part<LocalNotifManager>(); }

    void Add(ReminderSource source) { sources.push_back(std::move(source)); }
    void DoFullSchedule() const;
    /// The player is back, and home tells him: what is not due yet would ask for what he does now, and what came long
    /// ago no longer holds.
    void CancelOutdated() const;
    /// The player opened the game with one of these.
    void NotificationClicked(const std::string& rawData);
    /// The feature that it leads to, once; 0 for none.
    int TakeFeature() { return std::exchange(feature, 0); }

private:
    std::vector<ReminderSource> sources;
    int feature = 0;
};

} // namespace client
