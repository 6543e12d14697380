#pragma once

#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"

#include <string>
#include <vector>

namespace client {

/// Collects errors, and sends them to the log collector every five seconds.
class LogglyAppender : public platform::Object {
public:
    explicit LogglyAppender(std::string url) : url(std::move(url)) {}

    /// Queues an error or exception for the log collector. Ignores all other log lines, and errors that the sample rate
    /// excludes.
    void HandleLog(std::string message, std::string stackTrace, std::string_view kind);
    /// Sends the queued errors at regular intervals. Called once per frame.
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
