#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

/// Limits that both the game and the players' service apply. If only one side changed, the service would reject or drop
/// what the game sends.
namespace game::Limits {

// Lengths of names and passwords, in UTF-16 units.
constexpr int MinScreenNameLength = 3, MaxScreenNameLength = 32;
constexpr int MinTeamNameLength = 4, MaxTeamNameLength = 36;
constexpr int MinPasswordLength = 6;
/// A password that contains this word is rejected as too easy to guess.
constexpr std::string_view ForbiddenPasswordWord = "password";

/// Maximum size of a board in the JSON text of a request, in bytes.
constexpr std::size_t MaxBoardBytes = 256 << 10;
/// Number of seconds without a move after which a match counts as abandoned. Applies only until both players have taken
/// a turn, and never before the match expires.
constexpr std::int64_t AbandonAfterSeconds = 80 * 60 * 60;

/// Maximum bytes of the text of a chat message.
constexpr std::size_t MaxChatTextBytes = 4 << 10;
/// Rate limit: maximum chat messages of a player within `ChatPeriodSeconds` seconds.
constexpr std::size_t MaxChatMessagesPerPeriod = 5;
constexpr int ChatPeriodSeconds = 10;
constexpr int ChatPingSeconds = 90;     ///< seconds between two pings of the game
constexpr int ChatTimeoutSeconds = 150; ///< seconds of silence after which the service closes the connection

constexpr int MaxLeaguePointsPerRequest = 1000;
constexpr std::size_t MaxSignedUrlsPerRequest = 100; ///< maximum URLs of stored files per request

} // namespace game::Limits
