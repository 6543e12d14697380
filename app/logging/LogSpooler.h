#pragma once

#include "app/Environment.h"
#include "platform/core/Task.h"

#include <string>
#include <vector>

/// The log file on this device. Players can send it to support.
namespace client::LogSpooler {

/// Opens the log file. The first start on a new day (in UTC) deletes the log of the previous day.
void Init();
std::filesystem::path LogPath();

/// Returns the minimum level of the lines that are written. The name is misleading: it is not a maximum.
LogLevel MaxLogLevel();
void SetMaxLogLevel(LogLevel level);

/// Writes a line to the log, if its level is high enough. Never calls a logger, because loggers call this function for
/// every line.
void Log(LogLevel level, std::string_view message);
/// Writes an error to the log file, whatever MaxLogLevel() returns.
void LogConsoleError(std::string_view message, std::string_view stackTrace, std::string_view kind);

/// Returns the last lines of the log file, up to 999. The final line break adds an empty element. Throws if the file
/// cannot be read.
std::vector<std::string> GrabLogs();
void ClearLogs();
void CloseStreamIfOpen();

/// Requests the URL for UploadLogs(). Returns false if there is none. The log is stored under the id `overrideBlobId`
/// or, if that is empty, under today's date.
platform::Task<bool> LoadStorageLink(std::string overrideBlobId = {});
/// Uploads the last lines of the log. Call LoadStorageLink first.
platform::Task<bool> UploadLogs();
std::string GetLogFileUrl();
/// Returns the id under which today's log is stored.
std::string TodaysBlobId();

} // namespace client::LogSpooler
