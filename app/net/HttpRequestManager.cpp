#include "app/net/HttpRequestManager.h"

#include "app/net/ServiceClient.h"
#include "platform/core/Log.h"
#include "platform/core/Time.h"

namespace client {

using namespace std::chrono_literals;
using platform::HttpRequest;
using platform::NameValuePairs;
using platform::Task;

namespace {

constexpr int retryLimit = 3;
constexpr auto retryBackoff = 200ms;

/// Returns the time in ticks, increased if necessary so that no value occurs twice: the service regards an identical
/// request as a retry.
std::int64_t UniqueTicks() {
    static std::int64_t last = 0;
    return last = std::max<std::int64_t>(platform::UtcClock::now().time_since_epoch().count(), last + 1);
}

std::string QueryString(const HttpOptions& options) {
    std::string query;
    const auto add = [&](std::string_view name, std::string_view value) {
        query += query.empty() && !options.hasBakedQueryString ? '?' : '&';
        query += fmt::format("{}={}", platform::EscapeUrl(name), platform::EscapeUrl(value));
    };
    for (const auto& [name, value] : options.queryParams) add(name, value);
    if (options.cacheBust) add("__cb", fmt::to_string(UniqueTicks()));
    return query;
}

/// Returns the URL for the log, in which "..." stands for all parameters before `query`. They may contain a signature.
std::string UrlForLog(const std::string& url, const std::string& query) {
    const std::string_view address = std::string_view(url).substr(0, url.size() - query.size());
    const size_t queryStart = address.find('?');
    return queryStart == address.npos ? url : fmt::format("{}?...{}", address.substr(0, queryStart), query);
}

/// Returns the error or the length of the body. The body itself must not be logged, since it may contain tokens.
std::string DescribeForLog(const HttpResponse& response) {
    return response.Error.empty() ? fmt::format("{} bytes", response.Bytes.size()) : response.Error;
}

HttpResponse ToResponse(platform::HttpReply reply, const std::string& url, bool fourOhThreeIsFine) {
    const bool isComplete = reply.error.empty();
    const bool isAcceptedStatus = reply.status == 200 || (reply.status == 403 && fourOhThreeIsFine);
    return {.StatusCode = reply.status,
            .Success = isComplete && isAcceptedStatus,
            .Bytes = std::move(reply.body),
            .Error = std::move(reply.error),
            .Url = url,
            .ResponseHeaders = std::move(reply.headers)};
}

HttpRequest MakeUpload(std::string method, std::string url, std::string_view type, std::string body) {
    return {std::move(method), std::move(url), {{"Content-Type", std::string(type)}}, std::move(body)};
}

} // namespace

std::string AddressOfHost(std::string_view host) {
    const std::string_view name = host.substr(0, host.find(':'));
    return fmt::format("{}://{}", name == "127.0.0.1" || name == "localhost" ? "http" : "https", host);
}

bool IsSafeAddress(const std::string& url) {
    const std::string host = platform::HostOf(url);
    return !host.empty() && (url.starts_with("https://") || url.starts_with(AddressOfHost(host)));
}

std::string HttpResponse::ErrorDetails() const {
    std::string details = fmt::format("Status - {},Downloaded Bytes - {},Headers: ", StatusCode, Bytes.size());
    for (const auto& [name, value] : ResponseHeaders) details += fmt::format("{}: {},", name, value);
    return details;
}

Task<HttpResponse> HttpRequestManager::Get(std::string url, HttpOptions options) {
    return Send({.url = std::move(url)}, std::move(options));
}

Task<HttpResponse> HttpRequestManager::Post(std::string url, std::string postBody, HttpOptions options) {
    if (postBody.empty()) return Get(std::move(url), std::move(options));
    return Send(MakeUpload("POST", std::move(url), "application/json", std::move(postBody)), std::move(options));
}

Task<HttpResponse> HttpRequestManager::PostBytes(std::string url, std::string bytes, HttpOptions options) {
    return Send(MakeUpload("POST", std::move(url), "application/binary", std::move(bytes)), std::move(options));
}

Task<HttpResponse> HttpRequestManager::Put(std::string url, std::string bytes, HttpOptions options) {
    return Send(MakeUpload("PUT", std::move(url), "application/binary", std::move(bytes)), std::move(options));
}

Task<HttpResponse> HttpRequestManager::Execute(StorageUrl url, std::string data) {
    const HttpOptions options{.headers = std::move(url.MetaData), .retry = true};
    if (url.Action == SignedUrlAction::Get) return Get(std::move(url.FullUrl), options);
    return Put(std::move(url.FullUrl), std::move(data), options);
}

void HttpRequestManager::SetAcceptsRequests(bool value) {
    acceptsRequests = value;
    if (!acceptsRequests) platform::HttpClient::Get().CancelRequests();
}

Task<HttpResponse> HttpRequestManager::SendOnce(HttpRequest request, bool fourOhThreeIsFine) {
    if (!acceptsRequests && !request.isDownload)
        co_return HttpResponse{.Error = "requests are disabled after a service timeout", .Url = request.url};
    const std::string url = request.url;
    co_return ToResponse(co_await platform::HttpClient::Get().Send(std::move(request)), url, fourOhThreeIsFine);
}

Task<HttpResponse> HttpRequestManager::Send(HttpRequest request, HttpOptions options) {
    const std::string query = QueryString(options);
    request.url += query;
    std::ranges::copy(AuthHeaders(request.url), std::back_inserter(request.headers));
    request.headers.insert(request.headers.end(), options.headers.begin(), options.headers.end());
    request.isDownload = options.isDownload;
    const Holds::Hold awaitedHold = options.isDownload ? nullptr : Await();

    HttpResponse response = co_await SendOnce(request, options.fourOhThreeIsFine);
    const auto isFinal = [&] { // no retry: another device is playing (409), or the body is too large (413)
        return response.Success || response.StatusCode == 409 || response.StatusCode == 413;
    };
    if (isFinal() || !options.retry) co_return response;

    const std::string name = UrlForLog(request.url, query);
    for (int i = 0; i < retryLimit && !isFinal() && (acceptsRequests || options.isDownload); ++i) {
        co_await platform::Wait(retryBackoff);
        logger.Warn("Retrying {} - {} {} {}", name, i, response.StatusCode, DescribeForLog(response));
        response = co_await SendOnce(request, options.fourOhThreeIsFine);
    }
    if (!response.Success)
        logger.Error("Failed to load {} after {} attempts: {} - {}", name, retryLimit, response.StatusCode,
                     DescribeForLog(response));
    co_return response;
}

} // namespace client
