#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// Whether the day needs a new board: it has none, an invalid one, or a completed one that may be played again.
bool ShouldCreateGameState(const LivePlayer& player, int day);

/// Starts a day with a new board; without one, resumes the board that the player has begun.
PlayerCommand CreateSoloGamePlayCommand(int day, std::string difficulty, std::optional<SoloBoard> newBoard);
/// Prepares a board for play: clears the power-ups used on the last one, and counts its letters.
void BeginSoloBoard(SoloGameState& solo, SoloBoard& board);

/// Uses a power-up, which marks mistakes or reveals `cells`. It is taken from stock, or else paid in coins.
PlayerCommand CreateSoloGameUsePowerupCommand(int powerupEtid, SoloBoardId board, std::span<const int> cells,
                                              bool isFree, std::string source);
/// Whether wrong letters are marked on the board.
bool IsRevealWrongActive(const SoloBoard& board);

/// Records that a leaving player was offered free letters. This limits how often the offer appears.
PlayerCommand CreateSoloGameFreeLettersPromptCommand();

/// Adds all solo commands except those of the journey.
void AddSoloCommands(CommandTable& commands);

} // namespace game
