#pragma once

#include "match/rules/PracticeMatches.h"
#include "services/social/matches/Match.h"

namespace client {

/// Where the player goes after a match.
enum class MatchExit { Lobby, Rematch, NewMatch, NextMatch };

/// The journey of duels that explains them, a lesson, has a number of its own.
constexpr std::int64_t firstJourney = -999;

/// The record's board goes its own way: whoever changes it stores it with a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
