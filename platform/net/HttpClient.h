#pragma once

#include "platform/core/Task.h"

#include <chrono>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

/// Names and values in a fixed order: headers, the parameters of an address.
using NamedTexts = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    NamedTexts headers; ///< a later one replaces an earlier one of the same name
    std::string body;
    bool isDownload = false; ///< goes on when the others are ended
};

struct HttpReply {
    int status = 0; ///< 0 without an answer
    std::string body;
    std::string error; ///< why the answer is missing or incomplete
    std::map<std::string, std::string> headers;
};

/// Sends requests side by side while the game's frames go on. All of it happens on the main thread.
class HttpClient {
public:
    struct Limits {
        std::chrono::milliseconds connect{30'000};
        std::chrono::milliseconds silence{60'000}; ///< the longest time in which nothing arrives or leaves
        size_t bodyBytes = 64 << 20;
    };

    explicit HttpClient(Limits limits);
    HttpClient() : HttpClient(Limits()) {}
    ~HttpClient();
    /// The program's one, which keeps its connections open for the next request.
    static HttpClient& Get();

    /// Whatever goes wrong on the way is told in the reply. Throws for an address that is none.
    Task<HttpReply> Send(HttpRequest request);

    /// Whoever still waits for an answer has none, except for downloads.
    void EndWaiting();

    bool IsBusy() const;
    /// Grows with each piece that arrives, here or there: on a slow line whatever is long goes in many.
    int Arrivals() const;
    /// For runs without a screen, whose frames take next to no time: how long each frame waits for an answer. On a slow
    /// line each request leaves so many frames later.
    void SetPatience(std::chrono::milliseconds patience, int framesOnTheWay = 0);
    std::chrono::milliseconds Patience() const;

private:
    struct Transfers;
    std::shared_ptr<Transfers> transfers;
};

/// "example.org" or "127.0.0.1:4711"; empty for what is no web address.
std::string HostOf(const std::string& url);

/// Escapes everything that has a meaning of its own in an address.
std::string EscapeUrl(std::string_view text);
/// What was escaped; a "%" that begins no such letter stays.
std::string UnescapeUrl(std::string_view text);

} // namespace platform
