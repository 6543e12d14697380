#pragma once

#include "backend/Api.h"

namespace backend {

/// A leaderboard: sorted scores under a name. For equal scores the earlier one comes first.
class Standings {
public:
    struct Entry {
        Id player;
        Int score;
    };

    Standings(Database& data, std::string board) : data(data), board(std::move(board)) {}

    void Set(Id player, Int score, Int now);
    void Add(Id player, Int amount, Int now);
    /// The player's score; 0 without one.
    Int ScoreOf(Id player) const;
    /// The player's position, from 0; -1 without a score.
    Int PositionOf(Id player) const;
    std::vector<Entry> List(Int first, Int count) const;

private:
    Database& data;
    std::string board;
};

/// How long, in seconds, the service waits for a device that is offline. It keeps unclaimed prizes, and the tokens of
/// RecordOnce, for this time.
constexpr Int maxAbsence = 400 * 24 * 60 * 60;
/// How long data is kept after it is settled, in seconds. Clients do not ask for it later.
constexpr Int settledKeepTime = 60 * 24 * 60 * 60;

/// Returns the prize for a position; null if there is none.
const json::value* FindPrize(const json::object& rewards, Int position);
/// Records the player's token for some time. Returns false if it is already recorded; an empty token always counts as
/// new. Clients resend points with the same token until they get an answer.
bool RecordOnce(const Call& call, std::string_view token, Int keepTime = maxAbsence);

void AddStandingsActions(Actions& actions);

} // namespace backend
