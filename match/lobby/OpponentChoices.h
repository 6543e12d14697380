#pragma once

#include "services/social/matches/Match.h"
#include "services/social/PlayerProfile.h"

namespace client {

class Random;

/// Opponents of the player's online matches.
struct KnownOpponents {
    std::set<std::int64_t> CurrentOpponents; ///< opponents in running matches
    /// Opponents in finished matches whose result the player has seen, the latest first. Current opponents are left
    /// out. `Recent` holds people, `Bots` holds bots.
    std::vector<std::int64_t> Recent, Bots;
};
KnownOpponents FindKnownOpponents(const std::map<std::string, Match>& matches,
                                  const std::set<std::string>& seenMatchIds);

struct OpponentChoice {
    std::int64_t PlayerId = 0;
    std::string SubtitleKey;
    bool operator==(const OpponentChoice&) const = default;
};

/// Chooses up to five friends who were online within the last week and have no running match with the player. The
/// friends who have been absent longest come first.
std::vector<OpponentChoice> ChooseFriends(std::vector<PlayerProfile> friends, const KnownOpponents& known,
                                          std::int64_t now, Random& random);
/// Chooses the opponents that the game suggests for a new match: players and bots from recent matches, and other bots.
/// The same seed of `random` leads to the same choice.
std::vector<OpponentChoice> ChooseOpponents(const KnownOpponents& known, std::vector<std::int64_t> bots,
                                            const std::function<bool(std::int64_t player)>& isBlocked, Random& random);

} // namespace client
