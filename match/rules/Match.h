#pragma once

#include "match/rules/PracticeMatches.h"
#include "services/social/matches/Match.h"

namespace client {

/// The record's board goes its own way: whoever changes it stores it with a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
