#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterBrainChallenge(Features& features);

/// Runs the daily brain challenge (BrainRules.h).
class DailyBrainChallengeManager : public platform::Object {
public:
    /// Starts counting the time of the player's turns in classic matches.
    void Init();
    bool IsUnlocked() const;
    /// Whether today's goal is still open.
    bool IsActive() const;
    /// Shows the dialog that is due and waits until it closes. Returns whether there was one. If `maySuggest` is false,
    /// only the dialog for a completed day can be due.
    platform::Task<bool> ShowDialogIfNeeded(bool maySuggest = true) const;
    /// Shows the dialog that fits the challenge's state.
    void ShowDialog() const;
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;
};

} // namespace client
