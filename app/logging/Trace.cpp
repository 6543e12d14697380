#include "app/logging/Trace.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/LogSources.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/util/Unicode.h"
#include "platform/core/Log.h"
#include "platform/core/MainLoop.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

#include <deque>
#include <random>

namespace client::Trace {

namespace {

constexpr std::size_t maxQueueLength = 1000, maxEntryLength = 34'999;

struct TraceEntry {
    double recordTime = 0;
    std::string message;
    bool dedicatedChannel = false; // true for lines that were copied from the game's log, false for those of Trace::Log
};

struct State {
    std::deque<TraceEntry> queue;
    bool hasConfigured = false, isLogging = false, isPosting = false;
    std::int64_t playerId = 0;
    std::string appVersion;
    std::optional<double> suspendStart;
    std::set<std::string> loggedLines;
} state;

double Now() { return platform::MainLoop::Get().RealTime().count(); }

void Add(TraceEntry entry) {
    state.queue.push_back(std::move(entry));
    if (state.queue.size() > maxQueueLength) state.queue.pop_front();
}

/// Returns the player's colour in the trace, as six hexadecimal digits. It depends only on the player's id.
std::string ColorCode() {
    std::mt19937_64 random(std::uint64_t(state.playerId));
    std::string code;
    for (int i = 0; i < 3; ++i) code += fmt::format("{:02X}", random() % 255);
    return code;
}

platform::Task<void> Post(std::vector<TraceEntry> entries, bool isLogs) {
    if (ApiHost().empty() || !ServiceLocator::Requests) co_return;
    struct PostingScope {
        PostingScope() { state.isPosting = true; }
        ~PostingScope() { state.isPosting = false; } // resets the flag even after an exception
    } scope;
    json::object body{{"PlayerId", state.playerId},
                      {"AppId", GameConstants::AppId},
                      {"ColorCode", ColorCode()},
                      {"AppVersion", state.appVersion},
                      {"DeviceModel", platform::Devices::Get().host.Facts().model},
                      {"DeviceIDFA", Environment::DeviceId()},
                      {"Platform", "Android"}};
    if (isLogs) body["IsLogs"] = true;
    json::array lines;
    for (const TraceEntry& entry : entries)
        lines.push_back({{"Message", entry.message},
                         {"TimeSinceAppStart", entry.recordTime},
                         {"DedicatedChannel", entry.dedicatedChannel}});
    body["TraceEntries"] = std::move(lines);
    co_await PostAction("/Trace", {{"Action", "Trace"}}, std::move(body), false);
}

void Flush() {
    if (!state.hasConfigured || !state.isLogging || state.queue.empty()) return;
    // Support can turn on tracing for one player. All other players must have consented.
    const bool isRequestedBySupport = Environment::Current && Environment::Current->LogToTraceService;
    if (!isRequestedBySupport && !LogSources::Get().MayIdentify()) return;
    std::vector<TraceEntry> batch(state.queue.begin(), state.queue.end());
    state.queue.clear();
    WrapErrors(Post(std::move(batch), false));
}

} // namespace

void Init() { state.queue.clear(); }

void Configure(std::int64_t playerId, std::string appVersion, int logMode) {
    state.playerId = playerId;
    state.appVersion = std::move(appVersion);
    state.hasConfigured = true;
    state.isLogging = logMode > LogModeNone;
    if (logMode != LogModeFirstSessionOnly) return;
    auto& preferences = platform::Devices::Get().store.preferences;
    const std::string key = fmt::format("Trace{}", playerId);
    state.isLogging = preferences.GetInt(key, -1) < 1;
    preferences.SetInt(key, 1);
}

void Log(const std::string& line) {
    logger.Info("{}", line);
    if (state.hasConfigured && !state.isLogging) return;
    Add({Now(), line, false});
}

void LogOnce(const std::string& line) {
    if (state.loggedLines.insert(line).second) Log(line);
}

void ErrorLog(const std::string& line) { Add({Now(), line, true}); }

void ManualWrite(const std::vector<std::string>& lines) {
    std::vector<TraceEntry> chunks;
    std::size_t length = 0;
    for (const std::string& line : lines) {
        const std::size_t lineLength = ToUtf16(line).size();
        if (chunks.empty() || length + lineLength > maxEntryLength) {
            chunks.emplace_back();
            length = 0;
        }
        chunks.back().message += line + "\n";
        length += lineLength + 1;
    }
    WrapErrors(Post(std::move(chunks), true));
}

void Update() {
    if (!state.isPosting) Flush();
}

void PauseStatusChanged(bool isPaused) {
    if (isPaused) {
        state.suspendStart = Now();
        Log(GameState::IsBeginningAd ? "Ad Starting" : "Application Suspended");
        return Flush();
    }
    const double secondsAway = state.suspendStart ? Now() - *state.suspendStart : std::numeric_limits<double>::max();
    // If the app was in the background for more than ten minutes, nothing more is traced in this session.
    if (secondsAway > 600)
        state.isLogging = false;
    else if (std::exchange(GameState::IsBeginningAd, false))
        Log("Ad Finished ");
    else
        Log(fmt::format("Application Resumed After Being Paused - {:.1f}s", secondsAway));
}

void HandleApplicationQuit() {
    Log("Application Exit");
    Flush();
}

} // namespace client::Trace
