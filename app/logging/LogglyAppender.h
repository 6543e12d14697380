#pragma once

#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"

#include <string>
#include <vector>

namespace client {

/// Sends errors to the log collector, with one request for each error. Sends the collected errors at most every five
/// seconds. Does nothing if the URL is empty.
class LogglyAppender : public platform::Object {
public:
    explicit LogglyAppender(std::string url) : url(std::move(url)) {}

    /// Queues errors and exceptions for sending, and ignores all other log lines. Queues errors of the engine only for
    /// a sample of the players. For the game's own loggers, the caller has already made that choice.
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
    std::weak_ptr<char> flushing; ///< points to an object that exists only while errors are being sent
    platform::Seconds lastFlushTime{0};
};

} // namespace client
