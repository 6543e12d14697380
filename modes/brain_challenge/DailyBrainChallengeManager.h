#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterBrainChallenge(Features& features);

/// Runs the daily brain challenge. Its rules are in BrainRules.h.
class DailyBrainChallengeManager : public platform::Object {
public:
    /// Registers a callback that adds the time of each turn in a classic match to the day's progress, until the goal is
    /// reached.
    void Init();
    bool IsUnlocked() const;
    /// Whether a challenge is in progress and today's goal is not reached yet.
    bool IsActive() const;
    /// Shows the challenge's next unseen dialog, if any, and waits until it closes. Returns whether a dialog was shown.
    /// If `maySuggest` is false, shows only the dialog for a completed day.
    platform::Task<bool> ShowDialogIfNeeded(bool maySuggest = true) const;
    /// Shows the dialog that fits the challenge's state.
    void ShowDialog() const;
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;
};

} // namespace client
