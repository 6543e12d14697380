#include "platform/core/Log.h"

#include <spdlog/sinks/base_sink.h>
#include <spdlog/sinks/dist_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>

namespace platform {

namespace {

struct Output {
    std::shared_ptr<spdlog::sinks::dist_sink_mt> sinks = std::make_shared<spdlog::sinks::dist_sink_mt>();
    std::atomic<spdlog::level::level_enum> level = spdlog::level::info;

    Output() { sinks->add_sink(std::make_shared<spdlog::sinks::stderr_color_sink_mt>()); }
};

Output& SharedOutput() {
    static auto* output = new Output; // never destroyed: static objects may still log at exit
    return *output;
}

} // namespace

void Log::Write(spdlog::level::level_enum level, std::string_view file, fmt::string_view text,
                fmt::format_args args) const {
    Output& output = SharedOutput();
    if (level < output.level) return;
    std::string source(name);
    if (name.ends_with('.')) source += std::filesystem::path(file).stem().string();
    const std::string line = fmt::vformat(text, args);
    output.sinks->log(spdlog::details::log_msg(source, level, line));
    if (level >= spdlog::level::warn) output.sinks->flush();
}

void AddLogSink(spdlog::sink_ptr sink) { SharedOutput().sinks->add_sink(std::move(sink)); }
void RemoveLogSink(const spdlog::sink_ptr& sink) { SharedOutput().sinks->remove_sink(sink); }
void SetLogLevel(spdlog::level::level_enum level) { SharedOutput().level = level; }

struct LogRecorder::Sink : spdlog::sinks::base_sink<std::mutex> {
    std::vector<std::string> Lines() {
        const std::lock_guard lock(mutex_);
        return lines;
    }

private:
    void sink_it_(const spdlog::details::log_msg& message) override {
        lines.push_back(fmt::format("{} {} {}", spdlog::level::to_string_view(message.level), message.logger_name,
                                    message.payload));
    }
    void flush_() override {}

    std::vector<std::string> lines;
};

LogRecorder::LogRecorder() : sink(std::make_shared<Sink>()) { AddLogSink(sink); }
LogRecorder::~LogRecorder() { RemoveLogSink(sink); }
std::vector<std::string> LogRecorder::Lines() const { return sink->Lines(); }
int LogRecorder::Count(std::string_view text) const {
    return int(std::ranges::count_if(sink->Lines(), [&](const std::string& line) { return line.contains(text); }));
}

} // namespace platform
