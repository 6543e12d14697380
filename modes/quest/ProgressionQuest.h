#pragma once

#include "state/Commands.h"

namespace game {

// The player competes with bots in rounds. A round consists of a few levels, each with one puzzle. From level to level,
// bots are eliminated.

/// One period of the recurring quest. The quest is open from `begins` to `ends`, and the next period begins at
/// `nextBegins`.
struct QuestPeriod {
    Time begins, ends, nextBegins;
    bool IsOpen(Time now) const { return now >= begins && now <= ends; }
};
QuestPeriod QuestPeriodAt(const ProgressionQuestSchedule& schedule, Time now);
/// Returns the current period of the quest; none if the player does not meet the requirements.
std::optional<QuestPeriod> FindQuestPeriod(const LivePlayer& player, Time now);

/// Returns the player's stored round; an empty round if the stored one is no longer valid.
const ProgressionQuestState& GetQuestRound(const LivePlayer& player, Time now);
/// Returns the configuration of the player's round. Without a valid round, returns that of the quest that is open now;
/// null if none is open.
const ProgressionQuestConfig* FindQuestConfig(const LivePlayer& player, Time now);

enum class QuestRoundState { NotStarted, Active, RoundOver, Claimable };
/// Returns the state of the player's round. `RoundOver` is the cooldown until the next round may begin. `Claimable`
/// means that the player has won and not yet claimed the coins.
QuestRoundState GetRoundState(const LivePlayer& player, Time now);

/// The bots in the player's round. The same round always gives the same bots.
struct QuestOpponents {
    std::vector<std::vector<int>> botsAtEachLevel; // index 0: all bots; index n: the bots left after level n
    std::vector<std::uint32_t> avatarSeeds;        // one random number per bot, which selects its avatar

    const std::vector<int>& BotsLeftAt(int stage) const { return botsAtEachLevel.at(size_t(stage)); }
};
QuestOpponents MakeQuestOpponents(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// Returns the stage that a player reaches by winning `levelsWon` levels, from 0 to the number of levels.
int StageOf(const ProgressionQuestConfig& config, int levelsWon);
/// Returns the player's share of the coins after winning the last level.
int GetQuestReward(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// Returns the price in coins of continuing after a lost level. It depends on the number of levels left.
int GetReviveCost(const ProgressionQuestConfig& config, int levelIndex);

/// Counts the current level as won. Does nothing unless the player is in a round.
void WinQuestLevel(LivePlayer& player);

// These commands never fail. If a command does not fit the state of the round, it changes nothing.
PlayerCommand CreateStartProgressionQuestRoundCommand();
PlayerCommand CreateProgressionQuestSoloLevelStartedCommand(std::string difficulty, SoloQuibbletGameState board);
PlayerCommand CreateProgressionQuestSetLastLevelCommand();
PlayerCommand CreateProgressionQuestLostCommand();
PlayerCommand CreateProgressionQuestResumeCommand();
PlayerCommand CreateProgressionQuestRoundOverCommand(bool didWin);
PlayerCommand CreateProgressionQuestLevelFinishedCommand(bool didWin);
void AddProgressionQuestCommands(CommandTable& commands);

} // namespace game
