#include "app/logging/LogSpooler.h"

#include "app/logging/LogSources.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/GameFile.h"
#include "app/util/StringUtils.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::Devices;
using platform::Task;
using platform::UtcClock;

namespace LogSpooler {

namespace {

constexpr std::string_view maxLogLevelKey = "MaxLogLevel", logDayIndexKey = "LogDayIndex";
constexpr std::array<std::string_view, 8> levelNames{"On", "Trace", "Debug", "Info", "Warn", "Error", "Fatal", "Off"};
constexpr int maxTailLines = 1000;

std::ofstream stream;
bool hasWriteFailed = false;
std::optional<StorageUrl> logFileUrl;

void OpenFile() { stream.open(LogPath(), std::ios::app | std::ios::binary); }

void Write(std::string_view kind, std::string_view message, std::string_view rest) {
    if (hasWriteFailed || !stream.is_open()) return;
    const auto now = fmt::gmtime(std::time_t(platform::ToUnixTime(UtcClock::now())));
    stream << fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT - {} - {}\n{}", now, kind, message, rest) << std::flush;
    hasWriteFailed = !stream;
}

/// Returns the end of the log file, about a thousand lines. Closes the file while reading.
std::string ReadTail() {
    CloseStreamIfOpen();
    const auto text = ReadAllText(LogPath());
    OpenFile();
    if (!text) throw std::runtime_error(text.error());
    size_t start = text->size();
    for (int lineBreaks = 0; start > 0; --start)
        if ((*text)[start - 1] == '\n' && ++lineBreaks == maxTailLines) break;
    return text->substr(start);
}

} // namespace

void Init() {
    hasWriteFailed = false;
    CloseStreamIfOpen();
    auto& store = Devices::Get().store;
    if (!store.HasFolder()) return;
    if (const int today = platform::DayIndex(UtcClock::now()); store.preferences.GetInt(logDayIndexKey) != today) {
        std::error_code ignored;
        std::filesystem::remove(LogPath(), ignored);
        store.preferences.SetInt(logDayIndexKey, today);
        store.preferences.Save();
    }
    OpenFile();
    if (!stream) logger.Error("Failed to setup log spooler {}", std::strerror(errno));
}

std::filesystem::path LogPath() { return Devices::Get().store.Folder() / "RecentLogs.txt"; }

LogLevel MaxLogLevel() {
    const int level = Devices::Get().store.preferences.GetInt(maxLogLevelKey, int(LogLevel::Error));
    return LogLevel(std::clamp(level, int(LogLevel::On), int(LogLevel::Off)));
}
void SetMaxLogLevel(LogLevel level) { Devices::Get().store.preferences.SetInt(maxLogLevelKey, int(level)); }

void Log(LogLevel level, std::string_view message) {
    if (level >= MaxLogLevel()) Write(levelNames[size_t(level)], message, {});
}

void LogConsoleError(std::string_view message, std::string_view stackTrace, std::string_view kind) {
    Write(kind, message, stackTrace);
}

std::vector<std::string> GrabLogs() {
    const std::string text = ReadTail();
    logger.Info("Fetched {} from local log file {}", text.size(), LogPath().string());
    std::vector<std::string> lines;
    for (const auto line : std::views::split(text, '\n')) lines.emplace_back(line.begin(), line.end());
    return lines;
}

void ClearLogs() {
    CloseStreamIfOpen();
    stream.open(LogPath(), std::ios::trunc | std::ios::binary);
}

void CloseStreamIfOpen() {
    if (stream.is_open()) stream.close();
    stream.clear();
}

std::string TodaysBlobId() { return ReplaceAll(FormatShortDate(UtcClock::now()), "/", "_"); }

Task<bool> LoadStorageLink(std::string overrideBlobId) {
    const auto& requestUploadUrl = LogSources::Get().requestUploadUrl;
    if (!requestUploadUrl) co_return false;
    auto url = co_await requestUploadUrl("LogFile", overrideBlobId.empty() ? TodaysBlobId() : overrideBlobId);
    if (!url) co_return false;
    logFileUrl = std::move(url);
    co_return true;
}

Task<bool> UploadLogs() {
    if (!logFileUrl || !ServiceLocator::Requests) co_return false;
    std::string tail = ReadTail();
    co_return tail.empty() || (co_await ServiceLocator::Requests->Execute(*logFileUrl, std::move(tail))).Success;
}

std::string GetLogFileUrl() { return logFileUrl.value().FullUrl; }

} // namespace LogSpooler
} // namespace client
