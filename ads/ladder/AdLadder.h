#pragma once

#include "state/Commands.h"
#include "ui/Reminders.h"

namespace client {
struct Features;
}

namespace game {

// A ladder of rewards: most steps cost a video, some are free. The first claim starts a period, and the ladder resets
// at its end.

struct AdLadderStep {
    int Tier = 0;                       // index of the next step; the number of steps once all are claimed
    const AdLadderTier* Next = nullptr; // null once all are claimed
    /// When the ladder resets; empty before the first claim.
    std::optional<Time> Resets;
};
AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now);

/// Claims the next step and returns its grants; grants nothing once all steps are claimed.
PlayerCommand CreateClaimAdLadderRewardCommand(int ladderEtid);
void AddAdLadderCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Holds all ad ladders of the content.
class AdLadderManager {
public:
    void Init();
    /// Whether the next step can be claimed now: it is free, or a video is available.
    bool CanClaimStep(int ladderEtid) const;
    /// Schedules local notifications for the resets.
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    std::set<int> ladders;
};

/// Whether the player has not opened a ladder for a day.
bool IsAdLadderUnvisited();

void RegisterAdLadder(Features& features);

} // namespace client
