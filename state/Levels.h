#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Tracks of levels that fill with experience, which is a resource like others. A level's rewards wait until the player
// has seen it.

/// Feeds every track that counts this resource. A track counts once its feature is unlocked, and from then on.
void OnResourceAdded(LivePlayer& player, int resourceEtid, int amount, Time now);

/// The position of the current level, from 0.
int GetLevelIndex(const Player& player, int trackEtid);
/// As the player has been told: a new level is shown once it has been celebrated.
int GetKnownLevelIndex(const Player& player, int trackEtid);
/// Experience from the current level to the next; 0 at the last one and for a track that does not count yet.
int GetNextLevelThreshold(LivePlayer& player, int trackEtid, Time now);
struct LevelProgress {
    int Points = 0, Goal = 0;
};
/// Experience on the way from the level that he knows; no goal at the last one and for a track that does not count yet.
LevelProgress GetLevelProgress(LivePlayer& player, int trackEtid, Time now);
/// From 1.
int PlayerLevel(const Player& player);
/// The score by which players are matched follows the player's level.
int SyncProgressionScore(LivePlayer& player, Time now);

/// Joins grants of the same resource.
std::vector<Grant> FlattenLevelUpGrants(const google::protobuf::RepeatedPtrField<Grant>& grants);

PlayerCommand CreateAcknowledgeLevelUpCommand(int trackEtid);
/// Catches up with experience that already suffices: when the game starts, and when its content has changed.
PlayerCommand CreateCheckLevelUpsCommand();
void AddLevelCommands(CommandTable& commands);

} // namespace game
