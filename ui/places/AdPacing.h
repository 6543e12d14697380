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
/// Returns the minimum time between two prompts in seconds; -1 if the content sets none, or if the player has not
/// unlocked the ads yet. Does not include the additional time for players who have refused several prompts.
int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now);

} // namespace game

namespace client {

/// Whether the prompt of this content record may open now.
game::AdPromptResult ShouldShow(int etid);

} // namespace client
