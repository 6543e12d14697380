#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// Whether beginning that day needs a new board: there is none, it is damaged, or it is done and may be played again.
bool ShouldCreateGameState(const LivePlayer& player, int day);

/// Puts a day's board into play: the new one, or without one the board that the player has begun.
PlayerCommand CreateSoloGamePlayCommand(int day, std::string difficulty, std::optional<SoloBoard> newBoard);
/// Empties what the player used on his last board, counts the letters of the new one.
void BeginSoloBoard(SoloGameState& solo, SoloBoard& board);

/// Help on a board: marks mistakes, or reveals these cells. It is taken from stock, or else paid in coins.
PlayerCommand CreateSoloGameUsePowerupCommand(int powerupEtid, SoloBoardId board, std::span<const int> cells,
                                              bool isFree, std::string source);
/// Whether wrong letters show on this board.
bool IsRevealWrongActive(const SoloBoard& board);

/// Letters were offered to a player who was leaving, which he is asked once in a while only.
PlayerCommand CreateSoloGameFreeLettersPromptCommand();

/// All of solo puzzles but the journey.
void AddSoloCommands(CommandTable& commands);

} // namespace game
