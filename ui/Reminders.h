#pragma once

#include "platform/core/Object.h"
#include "platform/core/Time.h"
#include "platform/scene/Engine.h"

namespace client {

/// Schedules a local notification. An empty title stands for the name of the game.
using ScheduleReminder = std::function<void(platform::Time at, std::string title, std::string body)>;

/// The local notifications of one feature. Analytics receives both ids when a notification is opened.
struct ReminderSource {
    std::string StatsId, StatsAdditional;
    std::function<void(const ScheduleReminder&)> Schedule;
    /// The content record of the feature that a notification opens; 0 for home.
    int Feature = 0;
    /// How long a notification stays valid after it is shown. Outdated ones are removed.
    platform::TimeSpan ValidFor = std::chrono::hours(24);
};

/// Moves a time in the player's night to the next morning, unless it is less than an hour away.
platform::Time PostponeFromNight(platform::Time at, platform::Time now);

/// Schedules all local notifications anew each time the player leaves the game. Features add theirs when they register.
class LocalNotifManager : public platform::Object {
public:
    explicit LocalNotifManager(platform::Engine&) {}
    static LocalNotifManager& Get() { return platform::Engine::Get().Part<LocalNotifManager>(); }

    void Add(ReminderSource source) { sources.push_back(std::move(source)); }
    void DoFullSchedule() const;
    /// Called when the player is back: cancels notifications that are not due yet, and removes outdated ones.
    void CancelOutdated() const;
    /// Called when the player opens the game with a notification.
    void NotificationClicked(const std::string& rawData);
    /// Returns the feature that the notification leads to, only once; 0 for none.
    int TakeFeature() { return std::exchange(feature, 0); }

private:
    std::vector<ReminderSource> sources;
    int feature = 0;
};

} // namespace client
