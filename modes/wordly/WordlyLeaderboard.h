#pragma once

#include "modes/wordly/WordlyManager.h"
#include "services/social/events/EventManager.h"

namespace client {

/// The event in which players compete with the words of the day. None while the service runs none.
const EventInstance* FindWordlyLeaderboard();
Run CurrentWordlyLeaderboard();

/// Tells the service what a finished word has brought. It counts once, however often it is told.
void SubmitLeaderboardScore(const WordlyActiveBoardWord& word);

} // namespace client
