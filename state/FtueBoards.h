#pragma once

#include "state/LivePlayer.h"

namespace game {

// In his first matches a player may get boards that were chosen by hand. Which ones, and on which difficulty, is
// decided by experiments and by his language.

/// Whether a match of this difficulty would be played on such a board.
bool ShouldGetFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// How many matches the player has begun on such boards, this one included; -1 when a match of this difficulty is not
/// among his first ones.
int GetFtueMatchCount(const LivePlayer& player, const std::string& difficulty);
/// The id of the board; empty when there is none for him.
std::string GetNextFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// The same for whoever has none in his language: boards whose clues are pictures.
std::string GetNextPictureBoard(const LivePlayer& player, const std::string& difficulty);
/// Lays out a list in an order of the player's own, before his first match. Changes the record outside any command: the
/// next save takes it along.
void CheckForRandomFTUELevels(LivePlayer& player);
/// Players from before the tutorial had an end are through with it.
void CheckForAndCompleteFTUEForOldUsers(const LivePlayer& player);

} // namespace game
