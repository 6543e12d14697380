#pragma once

#include "services/social/matches/Match.h"
#include "services/social/PlayerProfile.h"

namespace client {

/// Returns the opponent's profile. Null until the service has sent it, and in practice matches.
const PlayerProfile* FindOpponentProfile(const Match& match);
/// Returns the opponent's display name. Returns a placeholder until an opponent has joined and the opponent's profile
/// is loaded.
std::string GetOpponentName(const Match& match);
/// Returns the player's own display name; "You" if there is none yet.
std::string GetMyName();
/// Describes how a match ended, addressed to the player.
std::string DescribeResult(const Match& match);

} // namespace client
