#pragma once

#include "match/rules/Match.h"
#include "platform/core/Task.h"

namespace client {

/// Matches against the computer, on the device.
namespace PracticeStarter {

/// The practice matches that are kept, the one played last first.
std::vector<Match> FindAll();
/// The one in which a newcomer is still led, and which he has left.
std::optional<Match> FindFirstSteps();
/// One in which no turn was played, on a board of the size that he plays now: as good as a new one.
std::optional<Match> FindUnplayed();
/// Deals a new board of that difficulty. None, and logged, when there is no board.
platform::Task<std::optional<Match>> Begin(std::string difficulty, std::string source, std::string rematchId = {});
/// Begins a match on one certain level, with other clues for some of its answers.
using Clues = std::map<std::string, std::string>;
platform::Task<std::optional<Match>> BeginLevel(std::string levelId, Clues clues, std::string difficulty,
                                                std::string source, std::string rematchId = {});
/// The player's own choice. In an experiment the very first match is on the smallest board.
std::string OwnDifficulty();

} // namespace PracticeStarter
} // namespace client
