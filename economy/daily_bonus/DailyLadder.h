#pragma once

#include "state/LivePlayer.h"

namespace game {

// A free gift that comes back after a pause, and beside it a ladder of gifts, a video each. So long after its first
// step the ladder begins anew.

constexpr int FreeLadderGift = -1; // the index of the free one; others are those of the steps

bool IsFreeLadderGiftReady(const LivePlayer& player, int etid, Time now);
/// The step that he has taken last; -1 for none.
int LastLadderStep(const Player& player, int etid);
/// When the ladder begins anew; none while no step is taken.
std::optional<Time> LadderResetsAt(const LivePlayer& player, int etid);

} // namespace game
