#pragma once

#include "modes/wordly/WordlyManager.h"
#include "services/social/events/EventManager.h"

namespace client {

/// Returns the running leaderboard event for the daily words; null if there is none.
const EventInstance* FindWordlyLeaderboard();
Run CurrentWordlyLeaderboard();

/// Sends the points for a finished word to the service. The service counts each word only once.
void SubmitLeaderboardScore(const WordlyActiveBoardWord& word);

} // namespace client
