#pragma once

#include "state/LivePlayer.h"

namespace game {

// A daily bonus with a free gift, which has a cooldown, and a ladder of further gifts. Each gift of the ladder costs
// one video. The ladder resets a fixed time after its first step was claimed.

constexpr int FreeLadderGift = -1; // the free gift's index; steps count from 0

bool IsFreeLadderGiftReady(const LivePlayer& player, int etid, Time now);
/// Returns the last step that was claimed; -1 for none.
int LastClaimedLadderStep(const Player& player, int etid);
/// Returns when the ladder resets; none before its first step is claimed.
std::optional<Time> LadderResetTime(const LivePlayer& player, int etid);

} // namespace game
