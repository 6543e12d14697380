#pragma once

#include "platform/core/Task.h"

#include <chrono>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

/// Names and values in a fixed order: headers, or the parameters of a URL.
using NameValuePairs = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    NameValuePairs headers; ///< a later header replaces an earlier one of the same name
    std::string body;
    bool isDownload = false; ///< true for a download, which CancelRequests() does not end
};

struct HttpReply {
    int status = 0; ///< 0 without a response
    std::string body;
    std::string error; ///< why the response is missing or incomplete
    std::map<std::string, std::string> headers;
};

/// Sends concurrent requests without blocking the game's frames. For the main thread only.
class HttpClient {
public:
    struct Limits {
        std::chrono::milliseconds connect{30'000};
        std::chrono::milliseconds idleTimeout{60'000}; ///< maximum time in which no data is sent or received
        size_t maxBodyBytes = 64 << 20;
    };

    explicit HttpClient(Limits limits);
    HttpClient() : HttpClient(Limits()) {}
    ~HttpClient();
    /// Returns the program's shared client, which keeps its connections open for the next request.
    static HttpClient& Get();

    /// Sends a request. Network errors are reported in the reply. Throws if the URL or a header is invalid.
    Task<HttpReply> Send(HttpRequest request);

    /// Ends all requests except downloads, as if they had timed out.
    void CancelRequests();

    bool IsBusy() const;
    /// Returns a count that increases as long as data is transferred.
    int ProgressCount() const;
    /// Sets the maximum time for which each frame waits for responses. Without a window, frames take almost no time, so
    /// many frames would pass before a response arrives. `simulatedLatencyFrames` delays each request by this number of
    /// frames.
    void SetFrameWait(std::chrono::milliseconds frameWait, int simulatedLatencyFrames = 0);
    std::chrono::milliseconds FrameWait() const;

private:
    struct Transfers;
    std::shared_ptr<Transfers> transfers;
};

/// Returns the host, such as "example.org" or "127.0.0.1:4711"; empty for an invalid web address.
std::string HostOf(const std::string& url);

/// Percent-encodes all characters except letters, digits and "-_.~".
std::string EscapeUrl(std::string_view text);
/// Decodes percent-encoding and "+"; an invalid "%" stays as it is.
std::string UnescapeUrl(std::string_view text);

} // namespace platform
