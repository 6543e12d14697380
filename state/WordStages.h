#pragma once

#include "state/LivePlayer.h"

namespace game {

EntityInstance& StartStage(LivePlayer& player, const EntityTemplate& stage);
/// Returns the player's state in a stage; null if the player has never started the stage.
const EntityInstance* GetStageState(const LivePlayer& player, int stageEtid);
bool IsStageCompleted(const LivePlayer& player, int stageEtid);

WordLevelPersistentState& StartLevel(EntityInstance& stage, int levelEtid, Time now);
/// Starts a new attempt at the level. The results of earlier attempts are kept.
void RestartLevel(WordLevelPersistentState& level, int levelEtid, Time now);
/// Returns null for a level that the player has never started.
const WordLevelPersistentState* GetLevelState(const LivePlayer& player, int levelEtid);
bool IsLevelCompleted(const LivePlayer& player, int levelEtid);

} // namespace game
