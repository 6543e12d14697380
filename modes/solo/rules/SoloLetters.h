#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// Enters a letter into a cell or, with `isReveal`, reveals the correct letter. Change the letters of a board only with
/// this function, since it also updates the solved clues.
PlayerCommandResult EnterLetterOrRevealCell(CommandScope& scope, SoloBoardId id, int cellId, const std::string& letter,
                                            bool isReveal);
/// Reveals the correct letters of these cells. Returns a result for each cell that was revealed.
std::vector<SoloGameEnterLetterCommandResult> DoRevealCells(CommandScope& scope, SoloBoardId id,
                                                            std::span<const int> cells);

/// Whether all cells of the answer contain the correct letter.
bool IsHintSolved(const SoloBoard& board, const QuibbletHint& hint);
/// Updates whether the clue is solved, after one of its cells has changed. Returns true if this change solved it.
bool CheckHintState(SoloBoard& board, const SoloCell& cell, int hintId);

/// Enters a letter. An empty `letter` clears the cell. With `isReveal`, reveals the cell's correct letter.
PlayerCommand CreateSoloGameEnterLetterCommand(SoloBoardId board, int cellId, std::string_view letter, bool isReveal);
PlayerCommandResult ExecuteCommand(const SoloGameEnterLetterCommand& command, CommandScope& scope);

} // namespace game
