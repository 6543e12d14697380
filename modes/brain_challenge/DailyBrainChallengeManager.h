#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterBrainChallenge(Features& features);

/// A few minutes of play a day, as a habit. It pays nothing.
class DailyBrainChallengeManager : public platform::Object {
public:
    /// From then on the player's turns in matches with others count.
    void Init();
    bool IsUnlocked() const;
    /// Whether there is still something to be played today.
    bool IsActive() const;
    /// The dialog that is due, if one is. Ends when it is closed; whether there was one. `maySuggest`: also one that
    /// only calls him to play.
    platform::Task<bool> ShowDialogIfNeeded(bool maySuggest = true) const;
    /// The player asks for it.
    void ShowDialog() const;
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;
};

} // namespace client
