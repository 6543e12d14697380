#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Reminders.h"

namespace client {

/// Grants regenerated units when they are due, and schedules notifications for when the resources are full.
class RegeneratingResourceManager : public platform::Object {
public:
    /// Finds the resources that regenerate, and grants the units that are due. Call this only after the player is
    /// loaded.
    void Init();
    /// Grants the units that are due. Called every frame.
    void Update();
    /// Grants the units that became due while the app was in the background.
    void OnResume();

    /// Schedules a notification for each resource that is not full, if the content defines one for it.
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
