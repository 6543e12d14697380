#pragma once

#include "services/social/matches/Match.h"
#include "services/social/PlayerProfile.h"

namespace client {

class Random;

/// Whom the player has met in matches with others.
struct KnownOpponents {
    std::set<std::int64_t> InProgress;      ///< a match with them goes on
    std::vector<std::int64_t> Recent, Bots; ///< those of matches that he has seen the end of, the last first
};
KnownOpponents FindKnownOpponents(const std::map<std::string, Match>& matches, const std::set<std::string>& seenEnds);

struct OpponentChoice {
    std::int64_t PlayerId = 0;
    std::string SubtitleKey;
    bool operator==(const OpponentChoice&) const = default;
};

/// Friends who were there within the last week and have no match with him now; who has been away longest comes first.
std::vector<OpponentChoice> ChooseFriends(std::vector<PlayerProfile> friends, const KnownOpponents& known,
                                          std::int64_t now, Random& random);
/// People he has met, and computers among them. The same generator gives the same ones.
std::vector<OpponentChoice> ChooseOpponents(const KnownOpponents& known, std::vector<std::int64_t> bots,
                                            const std::function<bool(std::int64_t player)>& isBlocked, Random& random);

} // namespace client
