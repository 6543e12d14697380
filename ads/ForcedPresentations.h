#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Records when the prompt with this content record (an ad, an offer, a question) last opened automatically.

PlayerCommand CreateRecordForcedInterstitialViewedCommand(const Player& player, std::string placementId, int etid);
/// Records whether the player accepted the prompt.
PlayerCommand CreateRecordForcedInterstitialResultCommand(int etid, bool result);
void AddForcedPresentationCommands(CommandTable& commands);

/// Names the player's timer for a shared cooldown. It holds the start of the cooldown in Unix seconds.
std::string GetTimerName(const AdTuningSharedCooldown& cooldown);

} // namespace game
