#pragma once

#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"

#include <string>
#include <vector>

namespace client {

/// Sends errors to the log collector, each in a request of its own. Begins to send at most every five seconds. Without
/// a URL, nothing is sent.
class LogglyAppender : public platform::Object {
public:
    explicit LogglyAppender(std::string url) : url(std::move(url)) {}

    /// Queues errors from the console for sending, and ignores all other lines. Errors that do not come from the game's
    /// own loggers are sent only for a sample of the players.
    void HandleLog(std::string message, std::string stackTrace, std::string_view kind);
    /// Called once per frame.
    void Update();

private:
    struct Record {
        std::string message, stackTrace, kind;
    };

    platform::Task<> FlushNow();
    static platform::HttpRequest ToRequest(const std::string& url, const Record& record);

    const std::string url;
    std::vector<Record> queue;
    std::weak_ptr<char> flushing; ///< expired when no flush is running
    platform::Seconds lastFlushTime{0};
};

} // namespace client
