#pragma once

#include "backend/Api.h"

namespace backend {

/// Sorted scores under a name. Who reached a score first stands before the others.
class Standings {
public:
    struct Entry {
        Id player, score;
    };

    Standings(Database& data, std::string board) : data(data), board(std::move(board)) {}

    void Set(Id player, Id score, Id now);
    void Add(Id player, Id amount, Id now);
    /// 0 for a player who has none.
    Id ScoreOf(Id player) const;
    /// Counted from 0; -1 for a player who has no score.
    Id PositionOf(Id player) const;
    std::vector<Entry> List(Id first, Id count) const;

private:
    Database& data;
    std::string board;
};

/// Who comes back later than that has lost what his device still had to tell.
constexpr Id longestAbsence = 400 * 24 * 60 * 60;
/// What nobody asks for any more is forgotten after that.
constexpr Id settledKept = 60 * 24 * 60 * 60;

/// The prize of a position, if there is one for it.
const json::value* FindPrize(const json::object& rewards, Id position);
/// Points are sent again until the answer arrives, then with the same token.
bool IsFirstTime(const Call& call, std::string_view token, Id remembered = longestAbsence);

/// Whether it is an event with matches of its own. One that is not known runs no more.
bool IsMatchEventRunning(const World& world, Id event);

void AddStandingsActions(Actions& actions);
void AddLeagueActions(Actions& actions);
void AddEventActions(Actions& actions);
void AddTeamActions(Actions& actions);

/// The one in which he plays on whose league has another name by now, or is gone.
std::string LeagueNow(const World& world, const std::string& tier);

/// What has ended for the player long ago.
void ForgetOldEvents(const Call& call);

/// What the game is told of these at its start.
void DescribeLeagues(const Call& call, json::object& answer);
void DescribeEvents(const Call& call, json::object& answer);
void DescribeTeams(const Call& call, json::object& answer);

} // namespace backend
