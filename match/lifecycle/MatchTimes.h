#pragma once

#include "services/social/matches/Match.h"

namespace client {

// Deadlines and delays of matches. All times are Unix seconds of the game's clock.

std::int64_t UnixNow();
/// Whether a bot's action is due. A time more than a day ahead also counts as due, because it can only come from a
/// wrong clock.
bool IsBotActionDue(std::int64_t dueTime, std::int64_t now);

/// Returns the notifications that the service sends if a player does not move: the reminders, and a last one when the
/// match expires. Their texts are in the current language. To write them for the opponent, call this function through
/// InOpponentsLanguage.
ExpiryNotifications GenerateExpiryMessages(const FormatConfiguration& format, int stakes);
ExpiryNotifications GenerateExpiryMessages(const Match& match);
/// Whether the match has expired or will expire soon. It expires soon if one of its last three reminders is due. If the
/// match's format has only one reminder, the first of `defaultReminders` is used instead.
bool ExpiresSoon(const Match& match, const std::vector<int>& defaultReminders, std::int64_t now);

/// Whether the bot seems to be online in this match. Bots appear online shortly before and after their moves, but never
/// in matches for gems.
bool IsBotOnlineForMatch(const Match& match, std::int64_t now);
/// Whether the bot is about to move, or its move is overdue.
bool IsBotTurnMatchActive(const Match& match, std::int64_t now);

} // namespace client
