#pragma once

#include "state/Commands.h"

namespace game {

// The quest: on some days of each week the player plays rounds of a few puzzles against bots. Each level eliminates
// some of them, and those left after the last level share the round's coins.

/// One period of the quest. Periods follow each other without gaps; each is open from `begins` to `ends`.
struct QuestPeriod {
    Time begins, ends, next;
    bool IsOpen(Time now) const { return now >= begins && now <= ends; }
};
QuestPeriod QuestPeriodAt(const ProgressionQuestSchedule& schedule, Time now);
/// Returns the period of the first configuration whose requirements the player meets, open or not.
std::optional<QuestPeriod> FindQuestPeriod(const LivePlayer& player, Time now);

/// Returns the player's stored round while it is valid, else an empty one.
const ProgressionQuestState& QuestOf(const LivePlayer& player, Time now);
/// Returns the configuration of the player's round, else the one in force; null if there is no quest now.
const ProgressionQuestConfig* FindQuestConfig(const LivePlayer& player, Time now);

enum class QuestRoundState { NotStarted, Active, RoundOver, Claimable };
/// `RoundOver` lasts until the next round may begin, `Claimable` until the player has claimed the share.
QuestRoundState GetRoundState(const LivePlayer& player, Time now);

/// The player's opponents, always the same in one round.
struct QuestOpponents {
    std::vector<std::vector<int>> botsAtEachLevel; // at the start, then those left after each level
    std::vector<std::uint32_t> avatarSeeds;        // a random number per bot, to pick its avatar

    const std::vector<int>& BotsLeftAt(int stage) const { return botsAtEachLevel.at(size_t(stage)); }
};
QuestOpponents MakeQuestOpponents(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// Returns the stage for a number of levels won. Capped at the top, since the round may have begun with more levels
/// than there are now.
int StageOf(const ProgressionQuestConfig& config, int levelsWon);
/// Returns the player's share of the coins after winning the last level.
int GetQuestReward(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// Returns the price of continuing after a lost level, which depends on the levels left.
int GetReviveCost(const ProgressionQuestConfig& config, int levelIndex);

/// Counts the level as won. Called by commands that solve its board.
void WinQuestLevel(LivePlayer& player);

// These commands never fail. One that does not fit the round leaves it unchanged.
PlayerCommand CreateStartProgressionQuestRoundCommand();
PlayerCommand CreateProgressionQuestSoloLevelStartedCommand(std::string difficulty, SoloQuibbletGameState board);
PlayerCommand CreateProgressionQuestSetLastLevelCommand();
PlayerCommand CreateProgressionQuestLostCommand();
PlayerCommand CreateProgressionQuestResumeCommand();
PlayerCommand CreateProgressionQuestRoundOverCommand(bool didWin);
PlayerCommand CreateProgressionQuestLevelFinishedCommand(bool didWin);
void AddProgressionQuestCommands(CommandTable& commands);

} // namespace game
