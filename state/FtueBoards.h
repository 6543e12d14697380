#pragma once

#include "state/LivePlayer.h"

namespace game {

// Hand-picked boards for a player's first matches ("FTUE" is the first-time user experience). Experiments and the
// player's language decide which boards are used, and at which difficulty.

/// Whether the player is new enough for a hand-picked board of this difficulty. There may still be no board in the
/// player's language. In that case GetNextFtueBoard returns an empty id.
bool ShouldGetFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns the number of matches that the player has started at this difficulty, including the current one. Returns -1
/// if the match is not one of the player's first, or if there are no hand-picked boards of this difficulty.
int GetFtueMatchCount(const LivePlayer& player, const std::string& difficulty);
/// Returns the id of the next hand-picked board; empty if there is none.
std::string GetNextFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns the id of the next hand-picked board whose clues are pictures, for players who do not read English. Empty if
/// there is none.
std::string GetNextPictureBoard(const LivePlayer& player, const std::string& difficulty);
/// Puts the hand-picked boards into a random order before the player's first match. Does not save the record.
void CheckForRandomFTUELevels(LivePlayer& player);
/// Marks the tutorial as completed for players with many turns and matches.
void CheckForAndCompleteFTUEForOldUsers(const LivePlayer& player);

} // namespace game
