#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// Returns the time limits for stars at a difficulty. Null if there are none; such boards cannot be played.
const SoloGameStarsForDifficulty* SoloStarLimits(const LivePlayer& player, const std::string& difficulty);

/// Returns the time played on the board, including the time since the timer was started.
std::chrono::milliseconds SoloPlayTime(const SoloBoard& board, Time now);
/// Stops the timer. If it was running, adds the time since it was started.
void EndGameTimer(SoloBoard& board, Time now);

/// Rates the completed board by its time. Returns the number of new stars.
int RateSoloBoard(SoloBoard& board, const SoloGameStarsForDifficulty& limits);

/// Time counts between these two commands.
PlayerCommand CreateSoloGameBeginTimerCommand(SoloBoardId board);
PlayerCommand CreateSoloGameEndTimerCommand(SoloBoardId board);
PlayerCommandResult ExecuteCommand(const SoloGameBeginTimerCommand& command, CommandScope& scope);
PlayerCommandResult ExecuteCommand(const SoloGameEndTimerCommand& command, CommandScope& scope);

} // namespace game
