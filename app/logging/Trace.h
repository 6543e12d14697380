#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace client {

/// A short timeline of a player's session for those who look into what went wrong on his device. Lines wait until it is
/// known whether this player is traced; the last thousand are kept.
namespace Trace {

constexpr int LogModeNone = 0, LogModeFirstSessionOnly = 1, LogModeAlways = 2;

/// With each start of the game.
void Init();
/// Who is traced, and whether at all.
void Configure(std::int64_t playerId, std::string appVersion, int logMode);

void Log(const std::string& line);
/// Unless the program has told it before.
void LogOnce(const std::string& line);
/// A line of the game's own log.
void ErrorLog(const std::string& line);
/// Sends these at once, whoever the player is.
void ManualWrite(const std::vector<std::string>& lines);

/// Every frame: sends what has gathered since the last sending.
void Update();
void PauseStatusChanged(bool isPaused);
void HandleApplicationQuit();

} // namespace Trace

} // namespace client
