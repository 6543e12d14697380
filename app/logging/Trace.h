#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace client {

/// A short timeline of a player's session, for support. Until it is known whether this player is traced, up to 1000
/// lines are queued.
namespace Trace {

constexpr int LogModeNone = 0, LogModeFirstSessionOnly = 1, LogModeAlways = 2;

/// Drops the queued lines. Called on each start of the game.
void Init();
/// Sets the player, and whether this session is traced.
void Configure(std::int64_t playerId, std::string appVersion, int logMode);

void Log(const std::string& line);
/// Logs the line once per run of the program.
void LogOnce(const std::string& line);
/// Adds an error to the trace, but not to the game's log, which already contains it. `Log` writes to both the trace and
/// the game's log.
void ErrorLog(const std::string& line);
/// Sends the lines immediately, even if this player is not traced.
void ManualWrite(const std::vector<std::string>& lines);

/// Called every frame. Sends the queued lines if this player is traced.
void Update();
void PauseStatusChanged(bool isPaused);
void HandleApplicationQuit();

} // namespace Trace

} // namespace client
