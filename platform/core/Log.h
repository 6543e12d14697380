#pragma once

#include <memory>
#include <source_location>
#include <string>
#include <string_view>

#include <spdlog/spdlog.h>

namespace platform {

/// A format string, and the name of the source file that contains it.
template <class... Args> struct LogText {
    template <class Text>
    consteval LogText(const Text& text, std::source_location location = std::source_location::current())
        : text(text), file(location.file_name()) {}

    fmt::format_string<Args...> text;
    std::string_view file;
};

class Log {
public:
    /// `name` is the source that each line of the log shows. If it ends in a dot, the name of the source file is
    /// appended.
    explicit constexpr Log(const char* name) : name(name) {}

    template <class... Args> void Debug(LogText<std::type_identity_t<Args>...> line, Args&&... args) const {
        Write(spdlog::level::debug, line.file, line.text, fmt::make_format_args(args...));
    }
    template <class... Args> void Info(LogText<std::type_identity_t<Args>...> line, Args&&... args) const {
        Write(spdlog::level::info, line.file, line.text, fmt::make_format_args(args...));
    }
    template <class... Args> void Warn(LogText<std::type_identity_t<Args>...> line, Args&&... args) const {
        Write(spdlog::level::warn, line.file, line.text, fmt::make_format_args(args...));
    }
    template <class... Args> void Error(LogText<std::type_identity_t<Args>...> line, Args&&... args) const {
        Write(spdlog::level::err, line.file, line.text, fmt::make_format_args(args...));
    }

private:
    /// Writes a line. Formats it only if its level is logged.
    void Write(spdlog::level::level_enum level, std::string_view file, fmt::string_view text,
               fmt::format_args args) const;

    std::string_view name;
};

/// Add and remove sinks for log lines, and set the minimum level.
void AddLogSink(spdlog::sink_ptr sink);
void RemoveLogSink(const spdlog::sink_ptr& sink);
void SetLogLevel(spdlog::level::level_enum level);

/// Collects the lines that are logged during its lifetime: for tests and for screens that show the log.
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

/// The log of this namespace. Each namespace has its own `logger`.
inline constexpr Log logger("platform.");

} // namespace platform

namespace client {
inline constexpr platform::Log logger("client.");
}
namespace game {
inline constexpr platform::Log logger("game.");
}
