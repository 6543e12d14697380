#pragma once

#include "services/social/matches/Match.h"
#include "services/social/PlayerProfile.h"

namespace client {

/// Null while the service has not told who he is, and for those who live on the device.
const PlayerProfile* FindOpponentProfile(const Match& match);
/// As it goes to a label; also where nobody has joined yet.
std::string GetOpponentName(const Match& match);
/// The player's own, as others read it; "You" as long as he has no account.
std::string GetMyName();
/// How a match ended, as the player reads it himself.
std::string DescribeResult(const Match& match);

} // namespace client
