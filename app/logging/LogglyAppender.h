#pragma once

#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"

#include <string>
#include <vector>

namespace client {

/// Sends errors to the makers' log collector, one record each. They gather for a few seconds and go out in a batch, one
/// after the other. Without an address they only reach the day's file.
class LogglyAppender : public platform::Object {
public:
    explicit LogglyAppender(std::string url) : url(std::move(url)) {}

    /// A line of the console. Lines of the game's own loggers begin with "-[".
    void HandleLog(std::string message, std::string stackTrace, std::string_view kind);
    /// Once per frame.
    void Update();

private:
    struct Record {
        std::string message, stackTrace, kind;
    };

    platform::Task<> FlushNow();
    static platform::HttpRequest ToRequest(const std::string& url, const Record& record);

    const std::string url;
    std::vector<Record> queue;
    std::weak_ptr<char> flushing; ///< gone when the flush has ended, however it did
    platform::Seconds lastFlushTime{0};
};

} // namespace client
