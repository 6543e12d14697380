#pragma once

#include "app/net/StorageUrl.h"
#include "app/util/Holds.h"
#include "platform/net/HttpClient.h"

#include <map>
#include <string>

namespace client {

struct HttpResponse {
    int StatusCode = 0;
    bool Success = false;
    std::string Bytes; ///< the body: text or binary data
    std::string Error; ///< why there is no complete response; empty if there is one
    std::string Url;   ///< including the query
    std::map<std::string, std::string> ResponseHeaders;

    std::string ErrorDetails() const;
};

struct HttpOptions {
    platform::NameValuePairs queryParams;
    bool cacheBust = false; ///< adds a unique parameter, to bypass caches
    platform::NameValuePairs headers;
    bool retry = false;
    bool fourOhThreeIsFine = false;
    bool hasBakedQueryString = false; ///< the URL already has a query
    bool isDownload = false;          ///< a download, which is sent even while other requests are disabled
};

/// Sends HTTP requests to the game's services. Network errors are returned as unsuccessful responses; an invalid URL or
/// header throws.
class HttpRequestManager : public platform::Object {
public:
    platform::Task<HttpResponse> Get(std::string url, HttpOptions options);
    /// Sends JSON; an empty body makes it a GET.
    platform::Task<HttpResponse> Post(std::string url, std::string postBody, HttpOptions options);
    platform::Task<HttpResponse> PostBytes(std::string url, std::string bytes, HttpOptions options);
    platform::Task<HttpResponse> Put(std::string url, std::string bytes, HttpOptions options);
    /// Downloads the file at a signed URL, or uploads `data` to it. The URL's action decides which.
    platform::Task<HttpResponse> Execute(StorageUrl url, std::string data = {});

    /// If `value` is false, cancels all pending requests and lets new requests fail immediately. Downloads are not
    /// affected.
    void SetAcceptsRequests(bool value);
    bool AcceptsRequests() const { return acceptsRequests; }
    /// Whether the game is waiting for a response. Downloads count only while the caller holds the result of Await().
    bool IsAwaited() const { return awaited.IsHeld(); }
    Holds::Hold Await() const { return awaited.Acquire(); }

private:
    platform::Task<HttpResponse> Send(platform::HttpRequest request, HttpOptions options);
    platform::Task<HttpResponse> SendOnce(platform::HttpRequest request, bool fourOhThreeIsFine);

    Holds awaited;
    bool acceptsRequests = true;
};

/// Returns the base URL of a host: https, but http for localhost.
std::string AddressOfHost(std::string_view host);
/// Whether a URL from an external source may be requested: it must use https or point to localhost.
bool IsSafeAddress(const std::string& url);

} // namespace client
