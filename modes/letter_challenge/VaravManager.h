#pragma once

#include "modes/letter_challenge/LetterSets.h"
#include "modes/wordgraph/Dawg.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterLetterChallenge(Features& features);

/// Runs the daily letter challenge: picks its letters and checks words.
class VaravManager : public platform::Object {
public:
    void Init();
    /// Whether today's challenge can be played.
    bool CanPlay() const;
    /// Starts or resumes today's challenge. If the player has missed a day, first offers to keep the streak.
    platform::Task<void> PlayDailyChallenge();
    bool IsWordValid(std::string_view word) { return LoadDictionary() && (*dictionary)[word]; }
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    const DailyChallengeLetterSet& NextLetterSet() const;
    /// Loads the dictionary on first use. Returns false if it cannot be read.
    bool LoadDictionary();

    std::vector<DailyChallengeLetterSet> letterSets;
    std::optional<Dawg<bool>> dictionary;
    bool isStarting = false;
};

} // namespace client
