#pragma once

#include "platform/core/MainLoop.h"
#include "state/LivePlayer.h"

namespace game {

struct AdPromptResult {
    bool ShouldShow = false;
    std::string Reason;
    explicit operator bool() const { return ShouldShow; }
};

/// Whether a prompt with this content record may open now.
AdPromptResult ShouldShow(const LivePlayer& player, int etid, Time now, platform::Seconds sinceAppStart);
/// Returns the seconds between two prompts if the player has refused none; -1 if no interval applies.
int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now);

} // namespace game

namespace client {

/// Whether a prompt with this content record may open now in the running game.
game::AdPromptResult ShouldShow(int etid);

} // namespace client
