#pragma once

#include "platform/core/MainLoop.h"
#include "state/LivePlayer.h"

namespace game {

/// Whether a prompt may open now, and the reason for that. The reason is sent to analytics, and is shown in test
/// environments.
struct AdPromptResult {
    bool ShouldShow = false;
    std::string Reason;
    explicit operator bool() const { return ShouldShow; }
};

/// Whether a prompt with this content record may open now. The record's `ad_tuning` sets the minimum time since the app
/// started, the cooldowns, and longer intervals after refusals. Without `ad_tuning`, the prompt may always open.
AdPromptResult ShouldShow(const LivePlayer& player, int etid, Time now, platform::Seconds sinceAppStart);
/// Returns the number of seconds between two prompts if the player has refused none. Returns -1 if the player has not
/// unlocked these prompts, or if the record has no `ad_tuning`.
int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now);

} // namespace game

namespace client {

/// Whether a prompt with this content record may open now in the running game.
game::AdPromptResult ShouldShow(int etid);

} // namespace client
