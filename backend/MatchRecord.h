#pragma once

#include "backend/Api.h"

namespace backend {

struct Format {
    const char* name;
    bool areBotsEnabled, areBotsDefaulted;
    Int expirySeconds;          ///< seconds from the last move until a match expires; 0 if it never does
    bool isLive = false;        ///< both players are online at the same time
    bool isEventFormat = false; ///< its matches belong to an event, and can be cancelled when the event is over
};
constexpr Int threeDays = 259'200;
constexpr Int liveSearchSeconds = 10; ///< seconds for which a live match waits for another person; then a bot joins
/// Maximum length of the texts for difficulty and language. They are limited because both players' saves store them.
constexpr std::size_t maxOptionLength = 20;
/// Finds a format by its name; null if it is unknown.
const Format* FindFormat(std::string_view name);
json::object DescribeFormats();
json::array DescribeReminders();

/// A match as the service stores it. The clients create and change the board, and the service only counts the turns on
/// it. The only exception: when a guest signs in to an account, the service replaces the guest's id on the board with
/// the account's id.
struct MatchRecord {
    struct Seat {
        Id player = 0;
        Int deposit = 0;
        bool isHidden = false;
    };

    Id id = 0;
    std::string key;
    Id creator = 0, activePlayer = 0;
    Int turnCount = 0, created = 0, lastMove = 0, finished = 0, expires = 0;
    std::string status = "Init", format, difficulty, locale, queue;
    Int stakes = 0;
    bool isBotMatch = false;
    Int boardTurns = 0; ///< number of turns on the board; -1 if the match contains no board
    Int remindAt = 0;
    std::string reminders, board;
    std::size_t size = 0;       ///< bytes of the board and of `clientMembers` when the match was loaded
    json::object clientMembers; ///< JSON members that clients receive unchanged
    std::vector<Seat> seats;

    bool IsComplete() const { return status == "Complete"; }
    bool IsLive() const;
    /// Whether the match ends if a player does not move in time.
    bool CanExpire() const;
    bool HasPlayer(Id player) const;
    Id Opponent(Id player) const; ///< returns 0 if there is no opponent yet
    /// Updates the time of the last move. It always increases, so that clients notice each change.
    void UpdateLastMove(Int now) { lastMove = std::max(now, lastMove + 1); }
};

std::optional<MatchRecord> LoadMatch(Database& data, Id id);
/// Finds a match by its key, if the caller plays in it.
std::optional<MatchRecord> FindMatchOf(const Call& call, std::string_view key);
/// Inserts a new match and sets its id, or updates a known one.
void SaveMatch(Database& data, MatchRecord& match);
/// Call this after the service was down. Moves the deadlines of open matches by `downTime` seconds, which is negative
/// if the clock was ahead. Live matches get at least their full time limit.
void ExtendDeadlines(Database& data, Int now, Int downTime);
/// Returns the match in the clients' format. The URLs in it are signed for the player `reader`.
json::object DescribeMatch(ServiceContext& context, const MatchRecord& match, Id reader);

/// Returns the number of turns on the board; -1 if `board` is empty, none if it is malformed.
std::optional<Int> CountTurns(std::string_view board);

} // namespace backend
