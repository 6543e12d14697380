#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Records that a prompt has opened automatically, such as an ad, an offer or a question. `etid` is the id of the
// prompt's content record.

PlayerCommand CreateRecordForcedInterstitialViewedCommand(const Player& player, std::string placementId, int etid);
/// Records whether the player accepted the prompt.
PlayerCommand CreateRecordForcedInterstitialResultCommand(int etid, bool accepted);
void AddForcedPresentationCommands(CommandTable& commands);

/// Returns the name of the player's timer for a cooldown that several prompts share. The timer holds the start of the
/// cooldown in Unix seconds.
std::string GetTimerName(const AdTuningSharedCooldown& cooldown);

} // namespace game
