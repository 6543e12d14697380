#pragma once

#include "match/rules/Match.h"
#include "platform/core/Task.h"

namespace client {

/// Practice matches: matches against a bot that are stored in the player's record.
namespace PracticeStarter {

/// Returns all stored practice matches, the latest move first.
std::vector<Match> FindAll();
/// Returns the player's unfinished match if the tutorial is not completed; otherwise none.
std::optional<Match> FindTutorialMatch();
/// Returns a match without turns, on a board of the player's current size. It can be played instead of creating a new
/// one.
std::optional<Match> FindUnplayed();
/// Begins a match on a new board of that difficulty. Returns none and logs an error if there is no board.
platform::Task<std::optional<Match>> Begin(std::string difficulty, std::string source, std::string rematchId = {});
using Clues = std::map<std::string, std::string>; // maps answers to their clues
/// Begins a match on this level. `clues` contains only clues that replace those of the level.
platform::Task<std::optional<Match>> BeginLevel(std::string levelId, Clues clues, std::string difficulty,
                                                std::string source, std::string rematchId = {});
/// Returns the difficulty for a new match, which is also the size of the board.
std::string ChosenDifficulty();

} // namespace PracticeStarter
} // namespace client
