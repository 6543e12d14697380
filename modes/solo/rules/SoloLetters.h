#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "state/Commands.h"

namespace game {

/// Enters or reveals a letter; no other code may change the letters of a board. Also marks solved clues, reveals bonus
/// letters, and finishes a completed board. A reveal enters the correct letter and ignores `letter`.
PlayerCommandResult EnterLetterOrRevealCell(CommandScope& scope, SoloBoardId id, int cellId, const std::string& letter,
                                            bool isReveal);
/// Reveals the cells in turn, except locked ones. Returns the result of each.
std::vector<SoloGameEnterLetterCommandResult> DoRevealCells(CommandScope& scope, SoloBoardId id,
                                                            std::span<const int> cells);

/// Whether each of the answer's cells has its right letter.
bool IsHintSolved(const SoloBoard& board, const QuibbletHint& hint);
/// Updates a clue after one of its cells has changed. Returns true only if that solved it.
bool CheckHintState(SoloBoard& board, const SoloCell& cell, int hintId);

/// An empty letter clears the cell.
PlayerCommand CreateSoloGameEnterLetterCommand(SoloBoardId board, int cellId, std::string_view letter, bool isReveal);
PlayerCommandResult ExecuteCommand(const SoloGameEnterLetterCommand& command, CommandScope& scope);

} // namespace game
