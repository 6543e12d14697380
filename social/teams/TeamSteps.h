#pragma once

#include "platform/core/Task.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {

/// What a player does about teams: he is asked first where it matters, waits behind a text, and hears of a refusal.
struct TeamStep {
    std::string Header, Body; // of the question; none: he is not asked
    ConfirmDisposition Kind = ConfirmDisposition::Neutral;
    std::string Waiting = {}; // none: he waits where he is
    bool IsWayIn = false;     // he wants to join a team: what is refused speaks of him
};
/// True when it was done.
platform::Task<bool> Take(TeamStep step, std::function<platform::Task<int>()> call);

/// A refusal of the service in the player's words.
std::string DescribeTeamError(int error, bool isWayIn = false);

} // namespace client
