#pragma once

#include "modes/wordly/WordlyManager.h"
#include "services/social/events/EventManager.h"

namespace client {

/// Returns the running leaderboard event for the words of the day, or null.
const EventInstance* FindWordlyLeaderboard();
Run CurrentWordlyLeaderboard();

/// Submits a finished word's points to the service, which counts each word once.
void SubmitLeaderboardScore(const WordlyActiveBoardWord& word);

} // namespace client
