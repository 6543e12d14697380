#pragma once

#include "platform/core/MainLoop.h"
#include "state/LivePlayer.h"

namespace game {

/// Whether something may come up now, and why: the reason goes to analytics and to test environments.
struct AdPromptResult {
    bool ShouldShow = false;
    std::string Reason;
    explicit operator bool() const { return ShouldShow; }
};

/// Asks the `ad_tuning` of a content record: what is too early, too soon after the last time, or was refused too often
/// has to wait. A record without one is not paced.
AdPromptResult ShouldShow(const LivePlayer& player, int etid, Time now, platform::Seconds sinceAppStart);
/// How many seconds lie between two of them; -1 while the player has not unlocked it.
int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now);

} // namespace game

namespace client {

/// Whether a prompt with this record's `ad_tuning` may open in the running game, now.
game::AdPromptResult ShouldShow(int etid);

} // namespace client
