#pragma once

#include "match/rules/PracticeMatches.h"
#include "services/social/matches/Match.h"

namespace client {

/// Where the player goes after a match.
enum class MatchExit { Lobby, Rematch, NewMatch, NextMatch };

/// The record's board goes its own way: whoever changes it stores it with a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
