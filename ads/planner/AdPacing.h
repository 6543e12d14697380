#pragma once

#include "platform/core/MainLoop.h"
#include "state/LivePlayer.h"

namespace game {

/// Whether a prompt may open now, and why. The reason goes to analytics and is shown in test environments.
struct AdPromptResult {
    bool ShouldShow = false;
    std::string Reason;
    explicit operator bool() const { return ShouldShow; }
};

/// Checks the `ad_tuning` of a content record: the minimum time since the app started, cooldowns, and longer pauses
/// after refusals. A record without `ad_tuning` is not paced.
AdPromptResult ShouldShow(const LivePlayer& player, int etid, Time now, platform::Seconds sinceAppStart);
/// Returns the seconds between two prompts, without the increase after refusals; -1 if the player has not unlocked
/// them.
int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now);

} // namespace game

namespace client {

/// Whether a prompt with this record's `ad_tuning` may open in the running game, now.
game::AdPromptResult ShouldShow(int etid);

} // namespace client
