#pragma once

#include <memory>
#include <string>
#include <string_view>

#include <spdlog/spdlog.h>

namespace platform {

/// The log of one class, named after it: `static const Log log("client.TeaBreakManager");`
/// All logs write to the same sinks; the app adds its own.
class Log {
public:
    explicit Log(std::string name) : name(std::move(name)) {}

    template <class... Args> void Debug(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::debug, text, fmt::make_format_args(args...));
    }
    template <class... Args> void Info(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::info, text, fmt::make_format_args(args...));
    }
    template <class... Args> void Warn(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::warn, text, fmt::make_format_args(args...));
    }
    template <class... Args> void Error(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::err, text, fmt::make_format_args(args...));
    }

private:
    /// Formats only what is kept.
    void Write(spdlog::level::level_enum level, fmt::string_view text, fmt::format_args args) const;

    std::string name;
};

/// Adds and removes places that log lines go to; the level says from where on lines are kept.
void AddLogSink(spdlog::sink_ptr sink);
void RemoveLogSink(const spdlog::sink_ptr& sink);
void SetLogLevel(spdlog::level::level_enum level);

/// Collects the lines that are logged while it lives: for tests and for screens that show the log.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    std::vector<std::string> Lines() const;
    /// How many lines contain the text.
    int Count(std::string_view text) const;

private:
    struct Sink;
    std::shared_ptr<Sink> sink;
};

} // namespace platform
