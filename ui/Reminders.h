#pragma once

#include "platform/core/Object.h"
#include "platform/core/Time.h"
#include "platform/scene/Engine.h"

namespace client {

/// Schedules a local notification. An empty title is replaced with the name of the game.
using ScheduleReminder = std::function<void(platform::Time at, std::string title, std::string body)>;

/// The local notifications of one feature. When a notification is opened, `StatsId` and `StatsAdditional` are reported
/// to analytics.
struct ReminderSource {
    std::string StatsId, StatsAdditional;
    std::function<void(const ScheduleReminder&)> Schedule;
    /// The id of the feature that opens when the player taps the notification; 0 for the home screen.
    int Feature = 0;
    /// How long a notification stays valid after it is shown. Outdated notifications are removed when the player
    /// returns to the game.
    platform::TimeSpan ValidFor = std::chrono::hours(24);
};

/// Postpones a time that is during the player's night to the next morning. A time less than an hour away is not
/// changed.
platform::Time PostponeFromNight(platform::Time at, platform::Time now);

/// Schedules local notifications. When the player leaves the game, collects them from the sources that features have
/// added, and cancels those that were scheduled before.
class LocalNotifManager : public platform::Object {
public:
    explicit LocalNotifManager(platform::Engine&) {}
    static LocalNotifManager& Get() { return platform::Engine::Get().Part<LocalNotifManager>(); }

    void Add(ReminderSource source) { sources.push_back(std::move(source)); }
    void DoFullSchedule() const;
    /// Called when the player returns to the game. Cancels notifications that are not due yet, and removes outdated
    /// ones that are already shown.
    void CancelPendingAndOutdated() const;
    /// Called when the player opens the game by tapping a notification. Reports this to analytics, and stores the
    /// feature that the notification leads to, for TakeFeature().
    void NotificationClicked(const std::string& rawData);
    /// Returns the feature that the tapped notification leads to, and clears it. Returns 0 if there is none.
    int TakeFeature() { return std::exchange(feature, 0); }

private:
    std::vector<ReminderSource> sources;
    int feature = 0;
};

} // namespace client
