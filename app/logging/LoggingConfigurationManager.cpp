#include "app/logging/LoggingConfigurationManager.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/logging/LogglyAppender.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "platform/core/MainLoop.h"

#include <spdlog/sinks/base_sink.h>

namespace client::LoggingConfigurationManager {

using platform::MainLoop;

namespace {

std::map<std::string, int, std::less<>> samplerRates;
int baseSampleRate = 100;
std::shared_ptr<LogglyAppender> loggly;

LogLevel ToLogLevel(spdlog::level::level_enum level) { return LogLevel(int(level) + 1); }
spdlog::level::level_enum ToSpdlog(LogLevel level) { return spdlog::level::level_enum(std::max(0, int(level) - 1)); }

/// Receives the log lines of all loggers, on the main thread. Must not log anything, since that would call this
/// function again.
void HandleLogLine(const std::string& loggerName, LogLevel level, const std::string& message) {
    const auto kind = level >= LogLevel::Error ? "Error" : level == LogLevel::Warn ? "Warning" : "Log";
    if (loggerName.starts_with("platform.")) { // the engine's messages, and uncaught errors
        if (loggly) loggly->HandleLog(message, {}, message.starts_with("Uncaught error") ? "Exception" : kind);
        return;
    }
    LogSpooler::Log(level, message);
    const auto& environment = Environment::Current;
    const bool isUnsampled = environment && environment->UnsampleLogs;
    if (!isUnsampled && !IsSampled(GetSampleRate(loggerName), LogSources::Get().LoadedPlayerId())) return;
    const std::string line = fmt::format("-[{}] {}", loggerName, message);
    if (loggly) loggly->HandleLog(line, {}, kind);
    LogSources::Trace(line);
}

class GameSink : public spdlog::sinks::base_sink<std::mutex> {
    void sink_it_(const spdlog::details::log_msg& message) override {
        std::string logger(message.logger_name.data(), message.logger_name.size());
        std::string text(message.payload.data(), message.payload.size());
        const auto level = ToLogLevel(message.level);
        if (std::this_thread::get_id() == mainThread)
            HandleLogLine(logger, level, text);
        else
            MainLoop::Get().PostFromThread([=] { HandleLogLine(logger, level, text); });
    }
    void flush_() override {}

    const std::thread::id mainThread = std::this_thread::get_id();
};

} // namespace

void EarlyConfigure() {
    samplerRates.clear();
    baseSampleRate = 100;
    platform::SetLogLevel(ToSpdlog(LogLevel::On));
    static bool hasConfiguredMainGameAppender = false;
    if (!std::exchange(hasConfiguredMainGameAppender, true)) platform::AddLogSink(std::make_shared<GameSink>());
}

void ConfigureLogging() {
    // Development builds log everything, such as the duration of each start-up step.
    platform::SetLogLevel(ToSpdlog(GameConstants::IsReleaseBuild ? Environment::Current->MinLogLevel : LogLevel::On));
    if (!loggly) loggly = std::make_shared<LogglyAppender>(Environment::Current->Setting("LogCollectorUrl"));
}

void Update() {
    if (loggly) loggly->Update();
}

void LoadInstrumentationSettings(const json::object& document) {
    UnstructuredSampleRate = SafeGetInt(document, "UnstructuredSampleRate", 100);
    baseSampleRate = SafeGetInt(document, "BaseSampleRate", 100);
    const auto* samplers = SafeGetList(document, "Samplers");
    if (!samplers) return;
    for (const auto& entry : *samplers) {
        const auto* sampler = entry.if_object();
        if (!sampler) continue;
        const std::string logger = SafeGetString(*sampler, "Logger");
        if (const int rate = SafeGetInt(*sampler, "Rate", -1); !logger.empty() && rate >= 0)
            samplerRates[logger] = rate;
    }
}

int GetSampleRate(std::string_view loggerName) {
    const auto found = samplerRates.find(loggerName);
    return found == samplerRates.end() ? baseSampleRate : found->second;
}

bool IsSampled(int rate, std::optional<std::int64_t> playerId) {
    return rate >= 100 || !playerId || *playerId % 100 <= rate;
}

} // namespace client::LoggingConfigurationManager
