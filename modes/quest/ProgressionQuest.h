#pragma once

#include "state/Commands.h"

namespace game {

// The quest: on some days of each week the player runs rounds of a few puzzles against a field of computer players
// that shrinks with each. Whoever is still in after the last one shares the round's coins.

/// When the quest is open. Periods follow each other without gaps; each is open for a while from its start.
struct QuestPeriod {
    Time begins, ends, next;
    bool IsOpen(Time now) const { return now >= begins && now <= ends; }
};
QuestPeriod QuestPeriodAt(const ProgressionQuestSchedule& schedule, Time now);
/// The period of the first configuration that is meant for this player, open or not.
std::optional<QuestPeriod> FindQuestPeriod(const LivePlayer& player, Time now);

/// The player's round: the stored one while it may still be used, else one that has not begun.
const ProgressionQuestState& QuestOf(const LivePlayer& player, Time now);
/// What it is played by: its own configuration, else the one in force. Null when there is no quest now.
const ProgressionQuestConfig* FindQuestConfig(const LivePlayer& player, Time now);

enum class QuestRoundState { NotStarted, Active, RoundOver, Claimable };
/// `RoundOver` until the next one may begin, `Claimable` until he has fetched his share, however long that takes.
QuestRoundState GetRoundState(const LivePlayer& player, Time now);

/// Who runs against the player, always the same in one round.
struct QuestField {
    std::vector<std::vector<int>> botsAtEachLevel; // at the start, then those who are still in after each level
    std::vector<std::uint32_t> faces;              // of each, for any number of pictures to choose from

    const std::vector<int>& LeftAt(int stage) const { return botsAtEachLevel.at(size_t(stage)); }
};
QuestField MakeQuestField(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// On which stage somebody stands who has won so many levels. The round may have begun with more of them than there are
/// now: then he is at the top.
int StageOf(const ProgressionQuestConfig& config, int levelsWon);
/// The player's share, if he arrives.
int GetQuestReward(const ProgressionQuestConfig& config, const ProgressionQuestState& round);
/// What it costs to go on after a lost level: the more, the less is left.
int GetReviveCost(const ProgressionQuestConfig& config, int levelIndex);

/// The level is won. For boards that are solved within a command.
void WinQuestLevel(LivePlayer& player);

// None of these refuses: what does not fit the round changes nothing.
PlayerCommand CreateStartProgressionQuestRoundCommand();
PlayerCommand CreateProgressionQuestSoloLevelStartedCommand(std::string difficulty, SoloQuibbletGameState board);
PlayerCommand CreateProgressionQuestSetLastLevelCommand();
PlayerCommand CreateProgressionQuestLostCommand();
PlayerCommand CreateProgressionQuestResumeCommand();
PlayerCommand CreateProgressionQuestRoundOverCommand(bool didWin);
PlayerCommand CreateProgressionQuestLevelFinishedCommand(bool didWin);
void AddProgressionQuestCommands(CommandTable& commands);

} // namespace game
