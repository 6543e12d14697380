#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// Whether the day needs a new board: it has none, its board is invalid, or its board is completed and may be played
/// again.
bool ShouldCreateGameState(const LivePlayer& player, int day);

/// Starts the board of a day. If `newBoard` is nullopt, resumes the board that the player has already begun.
PlayerCommand CreateSoloGamePlayCommand(int day, std::string difficulty, std::optional<SoloBoard> newBoard);
/// Prepares a board for play. Clears the list of power-ups used on the previous board, and counts the cells to fill.
/// Stops the board's timer, which still runs if the game was killed while the board was open.
void BeginSoloBoard(SoloGameState& solo, SoloBoard& board);

/// Uses a power-up, which marks mistakes or reveals `cells`. Takes it from the player's stock, or charges coins if
/// there is none. With `isFree`, charges nothing.
PlayerCommand CreateSoloGameUsePowerupCommand(int powerupEtid, SoloBoardId board, std::span<const int> cells,
                                              bool isFree, std::string source);
/// Whether the player has used the power-up that marks wrong letters on this board.
bool IsRevealWrongActive(const SoloBoard& board);

/// Records that letters were offered when the player left a board. This limits how often the offer appears.
PlayerCommand CreateSoloGameFreeLettersPromptCommand();

/// Adds all solo commands except those of the journey.
void AddSoloCommands(CommandTable& commands);

} // namespace game
