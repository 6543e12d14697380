#pragma once

#include "app/Environment.h"
#include "platform/core/Task.h"

#include <string>
#include <vector>

/// Today's log file on this device. Players can send it to support.
namespace client::LogSpooler {

/// Opens the log file. The first start of a day (in UTC) creates a new file.
void Init();
std::filesystem::path LogPath();

/// The minimum level of the lines that are written, despite its name.
LogLevel MaxLogLevel();
void SetMaxLogLevel(LogLevel level);

/// Writes a line to the file. Never calls a logger, so that loggers can call this for every line.
void Log(LogLevel level, std::string_view message);
/// Records errors that do not come from the game's own loggers.
void LogConsole(std::string_view message, std::string_view stackTrace, std::string_view kind);

/// Returns the last lines of the file: up to 999, and an empty one after the final line break. Throws if the file
/// cannot be read.
std::vector<std::string> GrabLogs();
void ClearLogs();
void CloseStreamIfOpen();

/// Requests an upload URL for the log. The id defaults to today's date. Returns false if there is no URL.
platform::Task<bool> LoadStorageLink(std::string overrideBlobId = {});
/// Uploads the last lines to the URL from LoadStorageLink. Returns whether they arrived.
platform::Task<bool> UploadLogs();
std::string GetLogFileUrl();
/// Returns the id under which today's log is stored.
std::string TodaysBlobId();

} // namespace client::LogSpooler
