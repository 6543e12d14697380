#pragma once

#include "state/LivePlayer.h"

namespace game {

// Hand-picked boards for a player's first matches. Experiments and the language decide which ones, and at which
// difficulty.

/// Whether a match of this difficulty would use such a board.
bool ShouldGetFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns the number of matches started at this difficulty, this one included; -1 if it is not one of the player's
/// first.
int GetFtueMatchCount(const LivePlayer& player, const std::string& difficulty);
/// Returns the id of the board; empty if there is none.
std::string GetNextFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns a board whose clues are pictures, for languages without boards of their own; empty if there is none.
std::string GetNextPictureBoard(const LivePlayer& player, const std::string& difficulty);
/// Shuffles the boards for this player, before the first match. Changes the record outside a command; the next save
/// includes it.
void CheckForRandomFTUELevels(LivePlayer& player);
/// Marks the tutorial as completed for players of versions that did not record its end.
void CheckForAndCompleteFTUEForOldUsers(const LivePlayer& player);

} // namespace game
