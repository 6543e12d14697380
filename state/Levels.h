#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Tracks of levels that advance with experience, which is a resource. The player gets a level's rewards when
// acknowledging the level-up.

/// Adds experience to each track that counts this resource. A track counts only after its feature has been unlocked.
void OnResourceAdded(LivePlayer& player, int resourceEtid, int amount, Time now);

/// Returns the current level, from 0.
int GetLevelIndex(const Player& player, int trackEtid);
/// Returns the level to display, which rises only when the player has seen the level-up.
int GetDisplayedLevelIndex(const Player& player, int trackEtid);
/// Returns the experience from the current level to the next; 0 at the last one and for a track that does not count
/// yet.
int GetNextLevelThreshold(LivePlayer& player, int trackEtid, Time now);
struct LevelProgress {
    int Points = 0, Goal = 0;
};
/// Returns the progress from the displayed level. The goal is 0 at the last one and for a track that does not count
/// yet.
LevelProgress GetLevelProgress(LivePlayer& player, int trackEtid, Time now);
/// Returns the level, from 1.
int PlayerLevel(const Player& player);
/// Sets the matchmaking score to the player's level.
int SyncProgressionScore(LivePlayer& player, Time now);

/// Joins grants of the same resource.
std::vector<Grant> FlattenLevelUpGrants(const google::protobuf::RepeatedPtrField<Grant>& grants);

PlayerCommand CreateAcknowledgeLevelUpCommand(int trackEtid);
/// Creates a command that applies level-ups already earned, for start-up and after a change of content.
PlayerCommand CreateCheckLevelUpsCommand();
void AddLevelCommands(CommandTable& commands);

} // namespace game
