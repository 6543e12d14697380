#pragma once

#include "state/Commands.h"
#include "ui/Reminders.h"

namespace client {
struct Features;
}

namespace game {

// An ad ladder is a sequence of rewards. For most of them, the player has to watch a video.

struct AdLadderStep {
    int Tier = 0;                       // index of the next step; equal to the number of steps if all are claimed
    const AdLadderTier* Next = nullptr; // null if all steps are claimed
    /// The time at which the ladder starts again; empty if no step is claimed.
    std::optional<Time> ResetTime;
};
AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now);

/// Claims the next step; the result lists its grants. Grants nothing if all steps are claimed.
PlayerCommand CreateClaimAdLadderRewardCommand(int ladderEtid);
void AddAdLadderCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Tells whether a step of an ad ladder can be claimed, and schedules the ladders' notifications.
class AdLadderManager {
public:
    void Init();
    /// Whether the player can claim the ladder's next step now: the step is free, or a video is available.
    bool CanClaimStep(int ladderEtid) const;
    /// Schedules notifications for the times at which the ladders start again.
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    std::set<int> ladderEtids;
};

/// Whether the player has not opened an ad ladder for more than a day.
bool IsAdLadderUnvisited();

void RegisterAdLadder(Features& features);

} // namespace client
