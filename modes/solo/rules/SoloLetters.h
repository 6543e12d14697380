#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// The one way in which a cell of a solo board changes, and everything that follows from it: solved clues, letters that
/// a solved clue gives, the end of the board with its stars. A reveal enters the right letter, whatever `letter` says.
PlayerCommandResult EnterLetterOrRevealCell(CommandScope& scope, SoloBoardId id, int cellId, const std::string& letter,
                                            bool isReveal);
/// Reveals cell after cell. What each has brought; cells that were locked already are passed over.
std::vector<SoloGameEnterLetterCommandResult> DoRevealCells(CommandScope& scope, SoloBoardId id,
                                                            std::span<const int> cells);

/// Whether each of the answer's cells has its right letter.
bool IsHintSolved(const SoloBoard& board, const QuibbletHint& hint);
/// Looks at a clue after one of its cells has changed. True only when it was solved right now.
bool CheckHintState(SoloBoard& board, const SoloCell& cell, int hintId);

/// An empty letter clears the cell.
PlayerCommand CreateSoloGameEnterLetterCommand(SoloBoardId board, int cellId, std::string_view letter, bool isReveal);
PlayerCommandResult ExecuteCommand(const SoloGameEnterLetterCommand& command, CommandScope& scope);

} // namespace game
