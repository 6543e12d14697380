#pragma once

#include "app/Environment.h"
#include "platform/core/Task.h"

#include <string>
#include <vector>

/// The log file of the day on this device. Players can send it to the support.
namespace client::LogSpooler {

/// Opens the file; the first start of a day (in UTC) begins a new one.
void Init();
std::filesystem::path LogPath();

/// Lines below this are not kept.
LogLevel MaxLogLevel();
void SetMaxLogLevel(LogLevel level);

/// Never logs itself, so that it may be called for every line.
void Log(LogLevel level, std::string_view message);
/// For what went wrong outside of the game's own loggers.
void LogConsole(std::string_view message, std::string_view stackTrace, std::string_view kind);

/// The latest lines, up to 999; the last is empty after a line break. Throws when the file cannot be read.
std::vector<std::string> GrabLogs();
void ClearLogs();
void CloseStreamIfOpen();

/// Asks where this device may store its log: under the day's date, unless another id is given.
platform::Task<bool> LoadStorageLink(std::string overrideBlobId = {});
/// Whether the file has arrived there.
platform::Task<bool> UploadLogs();
std::string GetLogFileUrl();
/// The id that today's file is stored under.
std::string TodaysBlobId();

} // namespace client::LogSpooler
