#pragma once

#include "services/social/matches/Match.h"

namespace client {

// What follows from the time at which somebody last moved. All times are Unix seconds of the game's clock.

std::int64_t UnixNow();
/// For what a computer opponent does later. He never waits for a whole day: what lies further ahead was planned while
/// the clock was wrong.
bool HasCome(std::int64_t moment, std::int64_t now);

/// The reminders that the service sends to whoever lets a match wait, in his opponent's language.
ExpiryNotifications GenerateExpiryMessages(const FormatConfiguration& format, int stakes);
ExpiryNotifications GenerateExpiryMessages(const Match& match);
/// Whether the last reminders are near, or its time is over. `usualReminders` hold for a format that has only one.
bool ExpiresSoon(const Match& match, const std::vector<int>& usualReminders, std::int64_t now);

/// A computer opponent seems to be there around his moves.
bool IsBotOnlineForMatch(const Match& match, std::int64_t now);
/// He is about to move, or late.
bool IsBotTurnMatchActive(const Match& match, std::int64_t now);

} // namespace client
