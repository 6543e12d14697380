#pragma once

#include "state/LivePlayer.h"

namespace game {

// Hand-picked boards for a player's first matches ("FTUE" is the first-time user experience). Experiments and the
// player's language decide which boards are used, and at which difficulty.

/// Whether there are hand-picked boards of this difficulty, and the player is new enough for the next one. There may
/// still be no board in the player's language. In that case GetNextFtueBoard returns an empty id.
bool ShouldGetFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns how many matches the player has started at this difficulty, including the current one. Returns -1 after the
/// player's first matches, or if there are no hand-picked boards of this difficulty.
int GetFtueMatchCount(const LivePlayer& player, const std::string& difficulty);
/// Returns the id of the next hand-picked board; empty if there is none.
std::string GetNextFtueBoard(const LivePlayer& player, const std::string& difficulty);
/// Returns the id of the next hand-picked board with mostly picture clues, for players who do not read English. Empty
/// if there is none.
std::string GetNextPictureBoard(const LivePlayer& player, const std::string& difficulty);
/// Before the player's first match, puts the hand-picked boards into a random order. Does nothing if the player is not
/// in the experiment RandomizedFTUELevels, or if there are no such boards in the player's language. Does not save the
/// record.
void CheckForRandomFTUELevels(LivePlayer& player);
/// Marks the tutorial as completed for players with many turns and matches.
void CheckForAndCompleteFTUEForOldUsers(const LivePlayer& player);

} // namespace game
