#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Reminders.h"

namespace client {

/// Regenerates the player's resources when units are due, and schedules notifications for when they are full.
class RegeneratingResourceManager : public platform::Object {
public:
    /// Requires a loaded player.
    void Init();
    /// Runs every frame.
    void Update();
    /// Runs when the app returns to the foreground.
    void OnResume();

    /// Schedules a notification for each resource that has one and is not full.
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    void OnResourceChanged(const game::ResourceChangedModelEvent& event);
    void OnTimeOffset(const game::TimeOffsetViewEvent&) { ProcessRegenerateResources(); }
    platform::Task<void> DelayResume(std::chrono::milliseconds delay);
    void ProcessRegenerateResources();

    std::vector<int> regeneratingResources;
    bool isAnyRegenerating = false; // whether a resource is below its limit
};

} // namespace client
