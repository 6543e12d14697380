#pragma once

#include "state/Commands.h"
#include "ui/Reminders.h"

namespace client {
struct Features;
}

namespace game {

// A ladder of rewards: one video for each step, some steps for nothing. The first claim begins a period; once that is
// over, the ladder begins anew.

struct AdLadderStep {
    int Tier = 0;                       // the next one to claim; as many as there are: all are done
    const AdLadderTier* Next = nullptr; // null when all are done
    /// When it begins anew; none before the first claim.
    std::optional<Time> Resets;
};
AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now);

/// Gives the next step's rewards and tells what they were. Once there are none left, it gives nothing.
PlayerCommand CreateClaimAdLadderRewardCommand(int ladderEtid);
void AddAdLadderCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Knows the ladders of the content.
class AdLadderManager {
public:
    void Init();
    /// Whether the player can take a step now: for nothing, or for a video that is there.
    bool CanClimb(int ladderEtid) const;
    /// The device says when there is a new one.
    void Remind(const ScheduleReminder& schedule) const;

private:
    std::set<int> ladders;
};

/// He has looked at none for a day.
bool IsAdLadderForgotten();

void RegisterAdLadder(Features& features);

} // namespace client
