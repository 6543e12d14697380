#pragma once

#include "backend/Api.h"

namespace backend {

struct Format {
    const char* name;
    bool areBotsEnabled, areBotsDefaulted;
    Id expirySeconds;       ///< 0: its matches wait for ever
    bool isLive = false;    ///< both play at the same moment
    bool isOfEvent = false; ///< and ends with it
};
constexpr Id threeDays = 259'200;
constexpr Id liveSearch = 10; ///< seconds in which somebody else may come to a live match
/// Of a difficulty or a language: they go into the saves of both players.
constexpr std::size_t longestChoice = 20;
/// None for a name that no format has.
const Format* FindFormat(std::string_view name);
json::object DescribeFormats();
json::array DescribeReminders();

/// One match as it is kept. The board is the players' own affair; only the number of its turns is looked at, and whose
/// they are when a player goes on as another.
struct MatchRecord {
    struct Seat {
        Id player = 0, deposit = 0;
        bool isHidden = false;
    };

    Id id = 0;
    std::string key;
    Id creator = 0, active = 0, turns = 0, created = 0, lastMove = 0, finished = 0, expires = 0;
    std::string status = "Init", format, difficulty, locale, queue;
    Id stakes = 0;
    bool isBotMatch = false;
    Id history = 0; ///< turns on the board; -1 when the board is not kept here
    Id remindAt = 0;
    std::string reminders, board;
    std::size_t size = 0; ///< of what its players have written, when it was loaded
    json::object more;    ///< wire members that go out as they stand
    std::vector<Seat> seats;

    bool IsComplete() const { return status == "Complete"; }
    bool IsLive() const;
    bool HasPlayer(Id player) const;
    Id Opponent(Id player) const; ///< 0: nobody yet
    /// Clients notice a change only when the time of the last move differs.
    void Move(Id now) { lastMove = std::max(now, lastMove + 1); }
};

std::optional<MatchRecord> LoadMatch(Database& data, Id id);
/// Only if that player sits in it.
std::optional<MatchRecord> FindMatchOf(const Call& call, std::string_view key);
/// Stores a new match too, and gives it its id.
void SaveMatch(Database& data, MatchRecord& match);
/// Matches wait so much longer for whose turn it is, as nobody could come; or less, when a clock that was ahead is put
/// right. Those that are played live have their full time again.
void GiveBackTime(Database& data, Id now, Id away);
/// The match as the reader's client knows it.
json::object DescribeMatch(World& world, const MatchRecord& match, Id reader);

/// How often somebody has moved on this board; -1 for no board, nothing for one that cannot be read.
std::optional<Id> CountTurns(std::string_view board);

} // namespace backend
