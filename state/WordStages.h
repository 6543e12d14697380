#pragma once

#include "state/LivePlayer.h"

namespace game {

EntityInstance& StartStage(LivePlayer& player, const EntityTemplate& stage);
/// Returns the player's state in a stage; null if the player has never started the stage.
const EntityInstance* GetStageState(const LivePlayer& player, int stageEtid);
bool IsStageCompleted(const LivePlayer& player, int stageEtid);

WordLevelPersistentState& StartLevel(EntityInstance& stage, int levelEtid, Time now);
/// Starts a new attempt at the level. Keeps the values that cover all attempts, such as the fastest time.
void RestartLevel(WordLevelPersistentState& level, int levelEtid, Time now);
/// Returns the player's state in the level; null if the player has never started the level.
const WordLevelPersistentState* GetLevelState(const LivePlayer& player, int levelEtid);
bool IsLevelCompleted(const LivePlayer& player, int levelEtid);

} // namespace game
