#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// The rewards of a level are given when the player confirms the level-up.

/// Adds experience to each track that uses this resource, and raises the track's level if there is enough. A track
/// counts experience only after its feature has been unlocked.
void OnResourceAdded(LivePlayer& player, int resourceEtid, int amount, Time now);

/// Returns the current level, counted from 0.
int GetLevelIndex(const Player& player, int trackEtid);
/// Returns the level to display. If a level-up has rewards, the displayed level increases only after the player has
/// received them.
int GetDisplayedLevelIndex(const Player& player, int trackEtid);
/// Returns the number of points from the current level to the next. Returns 0 at the last level, and while the track's
/// feature is locked.
int GetNextLevelThreshold(LivePlayer& player, int trackEtid, Time now);
struct LevelProgress {
    int Points = 0, Goal = 0;
};
/// Returns the progress from the displayed level to the next one. The goal is 0 at the last level, and while the
/// track's feature is locked.
LevelProgress GetLevelProgress(LivePlayer& player, int trackEtid, Time now);
/// Returns the player's level, counted from 1.
int PlayerLevel(const Player& player);
/// Sets the player's progression score to the player's level, and returns it.
int SyncProgressionScore(LivePlayer& player, Time now);

/// Merges grants of the same resource. Grants that expire are merged only if they last equally long.
std::vector<Grant> FlattenLevelUpGrants(const google::protobuf::RepeatedPtrField<Grant>& grants);

PlayerCommand CreateAcknowledgeLevelUpCommand(int trackEtid);
/// Creates a command that applies level-ups for which the player already has enough experience.
PlayerCommand CreateCheckLevelUpsCommand();
void AddLevelCommands(CommandTable& commands);

} // namespace game
