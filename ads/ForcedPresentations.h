#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// When the game last put something in front of the player unasked (an ad, an offer, a question), by its content record.

PlayerCommand CreateRecordForcedInterstitialViewedCommand(const Player& player, std::string placementId, int etid);
/// Whether the player did what he was asked to.
PlayerCommand CreateRecordForcedInterstitialResultCommand(int etid, bool result);
void AddForcedPresentationCommands(CommandTable& commands);

/// The player's timer of a pause that several presentations share: since when it runs, in Unix seconds.
std::string GetTimerName(const AdTuningSharedCooldown& cooldown);

} // namespace game
