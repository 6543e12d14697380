#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace client {

/// A short timeline of a player's session, for support. Up to 1000 lines are queued until it is known whether this
/// player is traced.
namespace Trace {

constexpr int LogModeNone = 0, LogModeFirstSessionOnly = 1, LogModeAlways = 2;

/// Drops the queued lines. Called on each start of the game.
void Init();
/// Sets the player, and whether this session is traced.
void Configure(std::int64_t playerId, std::string appVersion, int logMode);

void Log(const std::string& line);
/// Logs the line once per run of the program.
void LogOnce(const std::string& line);
/// Adds a line of the game's own log.
void ErrorLog(const std::string& line);
/// Sends the lines immediately, even if this player is not traced.
void ManualWrite(const std::vector<std::string>& lines);

/// Called every frame. Sends the queued lines.
void Update();
void PauseStatusChanged(bool isPaused);
void HandleApplicationQuit();

} // namespace Trace

} // namespace client
