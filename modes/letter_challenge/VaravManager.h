#pragma once

#include "modes/letter_challenge/LetterSets.h"
#include "modes/wordgraph/Dawg.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterLetterChallenge(Features& features);

/// The letter challenge of the day: its letters, and what counts as a word.
class VaravManager : public platform::Object {
public:
    void Init();
    /// Whether home offers it.
    bool CanPlay() const;
    /// Begins today's challenge, or goes on with it. Who is about to lose his streak is asked first.
    platform::Task<void> PlayDailyChallenge();
    bool IsWordValid(std::string_view word) { return ReadDictionary() && (*dictionary)[word]; }
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    const DailyChallengeLetterSet& NextLetterSet() const;
    /// Only who plays needs it. False when it cannot be read.
    bool ReadDictionary();

    std::vector<DailyChallengeLetterSet> letterSets;
    std::optional<Dawg<bool>> dictionary;
    bool isStarting = false;
};

} // namespace client
