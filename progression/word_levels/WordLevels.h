#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Word levels: a sequence of levels for a single player, grouped into stages and regions. The content lists the levels;
// each puzzle is in its own file.

/// Returns null if no stage lists the level.
const EntityTemplate* GetStageForLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the level's index in its stage; also 0 if the stage does not list it.
int GetIndexInLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the next level of the stage; null after the last.
const EntityTemplate* GetNextLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
bool IsLastLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Returns the number of words for one, two and three stars. Disconnected words do not count.
std::array<int, 3> GetStarThresholds(const WordLevelComponent& level);

/// Returns the coins for a daily puzzle finished with these stars. Each star pays once. None without a star.
std::optional<Grant> GetDailyPuzzleReward(const LivePlayer& player, int starsAwarded);

/// Returns the name of a level's file, such as "WordLevelData_12".
std::string WordLevelToName(std::string_view id);
/// Returns the name of a level's content record, such as "e_word_level_0012".
std::string WordLevelToName(int id);

/// Grants the rewards of a stage, once.
PlayerCommand CreateClaimStageRewardCommand(int stageEtid);
PlayerCommand CreateShuffleWordCommand(std::int64_t levelEntityId, LevelType type);
void AddWordLevelCommands(CommandTable& commands);

} // namespace game
