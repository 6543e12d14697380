#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// The seconds that still earn stars on boards of a difficulty; null when the content names none, and then the board
/// cannot be played.
const SoloGameStarsForDifficulty* SoloStarLimits(const LivePlayer& player, const std::string& difficulty);

/// The time that the player has had the board before him, with the stretch that is still running.
std::chrono::milliseconds SoloPlayTime(const SoloBoard& board, Time now);
/// Ends the running stretch and adds it. Without one nothing is added.
void EndGameTimer(SoloBoard& board, Time now);

/// Stars for the board's time, at its end. How many are new.
int RateSoloBoard(SoloBoard& board, const SoloGameStarsForDifficulty& limits);

/// Time counts from a begin to an end.
PlayerCommand CreateSoloGameBeginTimerCommand(SoloBoardId board);
PlayerCommand CreateSoloGameEndTimerCommand(SoloBoardId board);
PlayerCommandResult ExecuteCommand(const SoloGameBeginTimerCommand& command, CommandScope& scope);
PlayerCommandResult ExecuteCommand(const SoloGameEndTimerCommand& command, CommandScope& scope);

} // namespace game
