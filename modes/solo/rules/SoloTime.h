#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// Returns the time limits for earning stars at this difficulty; null if there are none. Boards without time limits
/// accept no letters.
const SoloGameStarsForDifficulty* SoloStarLimits(const LivePlayer& player, const std::string& difficulty);

/// Returns the time played on the board, including the time since the timer was started.
std::chrono::milliseconds SoloPlayTime(const SoloBoard& board, Time now);
/// Stops the timer. Adds the time since it was started to the board's play time.
void EndGameTimer(SoloBoard& board, Time now);

/// Raises the completed board's stars according to its play time. Returns the number of new stars.
int RateSoloBoard(SoloBoard& board, const SoloGameStarsForDifficulty& limits);

/// Create the commands that start and stop the board's timer.
PlayerCommand CreateSoloGameBeginTimerCommand(SoloBoardId board);
PlayerCommand CreateSoloGameEndTimerCommand(SoloBoardId board);
PlayerCommandResult ExecuteCommand(const SoloGameBeginTimerCommand& command, CommandScope& scope);
PlayerCommandResult ExecuteCommand(const SoloGameEndTimerCommand& command, CommandScope& scope);

} // namespace game
