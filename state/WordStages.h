#pragma once

#include "state/LivePlayer.h"

namespace game {

// Word levels, and the stages that group them. The player's record holds an instance of each started stage, with the
// state of each started level.

EntityInstance& StartStage(LivePlayer& player, const EntityTemplate& stage);
/// Returns null for a stage that was never started.
const EntityInstance* GetStageState(const LivePlayer& player, int stageEtid);
bool IsStageCompleted(const LivePlayer& player, int stageEtid);

WordLevelPersistentState& StartLevel(EntityInstance& stage, int levelEtid, Time now);
/// Starts a new attempt; the results of earlier ones stay.
void RestartLevel(WordLevelPersistentState& level, int levelEtid, Time now);
/// Returns null for a level that was never begun.
const WordLevelPersistentState* GetLevelState(const LivePlayer& player, int levelEtid);
bool IsLevelCompleted(const LivePlayer& player, int levelEtid);

} // namespace game
