#pragma once

#include "state/Commands.h"
#include "ui/Reminders.h"

namespace client {
struct Features;
}

namespace game {

// An ad ladder is a sequence of rewards. Most steps cost a video, and some are free. The first claim starts a period of
// time, and the ladder starts again at its end.

struct AdLadderStep {
    int Tier = 0;                       // index of the next step; equal to the number of steps if all are claimed
    const AdLadderTier* Next = nullptr; // null if all steps are claimed
    /// when the ladder starts again; empty before the first claim
    std::optional<Time> ResetTime;
};
AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now);

/// Claims the next step; the result lists its grants. Grants nothing if all steps are claimed.
PlayerCommand CreateClaimAdLadderRewardCommand(int ladderEtid);
void AddAdLadderCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Gives access to all ad ladders in the content.
class AdLadderManager {
public:
    void Init();
    /// Whether the player can claim the next step now. It must be free, or a video must be available.
    bool CanClaimStep(int ladderEtid) const;
    /// Schedules notifications for when the ladders start again.
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    std::set<int> ladderEtids;
};

/// Whether the player has opened no ad ladder for a day.
bool IsAdLadderUnvisited();

void RegisterAdLadder(Features& features);

} // namespace client
