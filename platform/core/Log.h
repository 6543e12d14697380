#pragma once

#include <memory>
#include <string>
#include <string_view>

#include <spdlog/spdlog.h>

namespace platform {

/// The log of one class, named after it: `static const Log log("client.TeaBreakManager");`
/// All logs write to the same sinks; the app adds its own to LogSinks().
class Log {
public:
    explicit Log(std::string name) : name(std::move(name)) {}

    template <class... Args> void Debug(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::debug, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> void Info(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::info, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> void Warn(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::warn, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> void Error(fmt::format_string<Args...> text, Args&&... args) const {
        Write(spdlog::level::err, fmt::format(text, std::forward<Args>(args)...));
    }

private:
    void Write(spdlog::level::level_enum level, const std::string& line) const;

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
