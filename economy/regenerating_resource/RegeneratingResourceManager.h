#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Reminders.h"

namespace client {

/// Has the current player's resources regenerated as soon as something is due, and tells when they will be full.
class RegeneratingResourceManager : public platform::Object {
public:
    /// Once the player is known.
    void Init();
    /// Every frame.
    void Update();
    /// When the app is in front again.
    void OnResume();

    /// Hands over a notification for each resource that will be full later and has one.
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    void OnResourceChanged(const game::ResourceChangedModelEvent& event);
    void OnTimeOffset(const game::TimeOffsetViewEvent&) { ProcessRegenerateResources(); }
    platform::Task<void> DelayResume(std::chrono::milliseconds delay);
    void ProcessRegenerateResources();

    std::vector<int> regeneratingResources;
    bool isRefilling = false; // whether one of them is below its limit
};

} // namespace client
