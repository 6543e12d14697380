#pragma once

#include "state/Commands.h"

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
    bool AllTiersComplete(int ladderEtid) const;
    bool IsFreeRewardAvailable(int ladderEtid) const;

private:
    bool IsOpen(int ladderEtid) const;
    std::set<int> ladders;
};

void RegisterAdLadder(Features& features);

} // namespace client
