#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Word levels: a way for one player through levels, which stages group and regions group again. Content names each
// level; what is played lies in a file per level.

/// Null for a level that no stage lists.
const EntityTemplate* GetStageForLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// Its place among the stage's levels, from 0; also 0 when the stage does not list it.
int GetIndexInLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// The one that follows it in its stage; null after the last.
const EntityTemplate* GetNextLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
bool IsLastLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level);
/// How many words earn one, two and three stars. Those that stand apart from the others do not count.
std::array<int, 3> GetStarThresholds(const WordLevelComponent& level);

/// The coins for a daily puzzle that was finished with so many stars; each star pays once. None without a star.
std::optional<Grant> GetDailyPuzzleReward(const LivePlayer& player, int starsAwarded);

/// "WordLevelData_12", the name of a level's file.
std::string WordLevelToName(std::string_view id);
/// "e_word_level_0012", the name of a content record.
std::string WordLevelToName(int id);

/// Pays what a stage promises, once.
PlayerCommand CreateClaimStageRewardCommand(int stageEtid);
PlayerCommand CreateShuffleWordCommand(std::int64_t levelEntityId, LevelType type);
void AddWordLevelCommands(CommandTable& commands);

} // namespace game
