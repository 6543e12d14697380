#pragma once

#include "backend/Api.h"

namespace backend {

/// A leaderboard. The player with the highest score comes first. Of players with equal scores, the one who reached the
/// score first comes first.
class Standings {
public:
    struct Entry {
        Id player;
        Int score;
    };

    Standings(Database& data, std::string board) : data(data), board(std::move(board)) {}

    void Set(Id player, Int score, Int now);
    void Add(Id player, Int amount, Int now);
    /// Returns the player's score; 0 if the player has none.
    Int ScoreOf(Id player) const;
    /// Returns the player's position, counted from 0; -1 if the player has no score. Positions after 10,000 are
    /// returned as 10,000.
    Int PositionOf(Id player) const;
    std::vector<Entry> List(Int first, Int count) const;

private:
    Database& data;
    std::string board;
};

/// How long, in seconds, the service keeps data that a device may need after it was offline, such as unclaimed prizes.
constexpr Int maxAbsence = 400 * 24 * 60 * 60;
/// How long, in seconds, the service keeps data that is settled, such as an event whose prizes were all claimed.
constexpr Int settledKeepTime = 60 * 24 * 60 * 60;

/// Returns the prize for a position; null if there is none.
const json::value* FindPrize(const json::object& rewards, Int position);
/// Records a token, so that a repeated request is counted only once. Returns false if the token is already recorded. An
/// empty token is not recorded.
bool RecordOnce(const Call& call, std::string_view token, Int keepTime = maxAbsence);

void AddStandingsActions(Actions& actions);

} // namespace backend
