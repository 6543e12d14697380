#pragma once

#include "state/LivePlayer.h"

namespace game {

// Word levels, and the stages that they are grouped in. The player owns an instance of each stage that he has started,
// with a record for each of its levels that he has begun.

EntityInstance& StartStage(LivePlayer& player, const EntityTemplate& stage);
/// Null for a stage that was never started.
const EntityInstance* GetStageState(const LivePlayer& player, int stageEtid);
bool IsStageCompleted(const LivePlayer& player, int stageEtid);

WordLevelPersistentState& StartLevel(EntityInstance& stage, int levelEtid, Time now);
/// A new attempt; what was reached in earlier ones stays.
void RestartLevel(WordLevelPersistentState& level, int levelEtid, Time now);
/// Null for a level that was never begun.
const WordLevelPersistentState* GetLevelState(const LivePlayer& player, int levelEtid);
bool IsLevelCompleted(const LivePlayer& player, int levelEtid);

} // namespace game
