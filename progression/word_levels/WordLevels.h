#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Word levels are puzzles for a single player, solved one after the other. They are grouped into stages, and stages
// into regions. The content lists the levels; the puzzle of each level is in a file of its own.

/// Returns the stage that lists the level; null if there is none.
const EntityTemplate* GetStageForLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the level's index in its stage. Also returns 0 if the stage does not list the level.
int GetIndexInLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the level after this one in its stage; null for the last level.
const EntityTemplate* GetNextLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
bool IsLastLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the number of words needed for one, two and three stars. Words that are not connected to the others do not
/// count.
std::array<int, 3> GetStarThresholds(const WordLevelComponent& level);

/// Returns the coins for the stars that the player has reached in the daily puzzle. Stars that were rewarded before
/// give no coins.
std::optional<Grant> GetDailyPuzzleReward(const LivePlayer& player, int starsAwarded);

/// Returns the name of a level's file, such as "WordLevelData_12".
std::string WordLevelToName(std::string_view id);
/// Returns the name of a level's content record, such as "e_word_level_0012".
std::string WordLevelToName(int id);

/// Grants the rewards of a stage. Grants them only once.
PlayerCommand CreateClaimStageRewardCommand(int stageEtid);
PlayerCommand CreateShuffleWordCommand(std::int64_t levelEntityId, LevelType type);
void AddWordLevelCommands(CommandTable& commands);

} // namespace game
