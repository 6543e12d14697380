#include "app/net/HTTP2Helper.h"

#include "platform/core/Log.h"

namespace client::HTTP2Helper {

using platform::Task;

Task<std::optional<HttpResponse>> Execute(StorageUrl url) {
    if (url.Action != SignedUrlAction::Get) {
        logger.Error("Unsupported HTTP2 Action {}", url.Action == SignedUrlAction::Post ? "Post" : "Unknown");
        co_return std::nullopt;
    }
    co_return co_await Get(std::move(url.FullUrl), std::move(url.MetaData));
}

Task<HttpResponse> Get(std::string url, platform::NameValuePairs headers) {
    auto reply = co_await platform::HttpClient::Get().Send({.url = std::move(url), .headers = std::move(headers)});
    if (!reply.error.empty()) throw std::runtime_error(reply.error);
    const bool isSuccess = (reply.status >= 200 && reply.status <= 299) || reply.status == 304;
    co_return HttpResponse{.StatusCode = reply.status, .Success = isSuccess, .Bytes = std::move(reply.body)};
}

} // namespace client::HTTP2Helper
