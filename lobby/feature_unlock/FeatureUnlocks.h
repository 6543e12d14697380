#pragma once

#include "state/Commands.h"

namespace game {

// Newcomers meet the game's features one after another: each opens after so many turns, or so many days of the login
// calendar. An experiment decides which.

/// What a feature waits for, as the experiment has it for the current player.
Requirement UnlockRequirementOf(const FeatureUnlockConfig& config);
/// Whether the time has come. A feature without a configuration waits for nothing.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid, Time now);
/// The number of calendar days after which it opens, whatever it waits for now.
std::int64_t UnlockDaysOf(const FeatureUnlockConfig& config);

bool HasSeenNewFeatureDialog(const Player& player, int featureEtid);
PlayerCommand CreateMarkGenericNewFeatureDialogSeenCommand(int featureEtid);
void AddFeatureUnlockCommands(CommandTable& commands);

} // namespace game
