#pragma once

#include "match/rules/PracticeMatches.h"
#include "services/social/matches/Match.h"

namespace client {

/// Where the player goes after a match.
enum class MatchExit { Lobby, Rematch, NewMatch, NextMatch };

/// Event id of the tutorial duel journey.
constexpr std::int64_t firstJourneyId = -999;

/// Converts the record of a practice match. The board is a copy: to store changes, enqueue a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
