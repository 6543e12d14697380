#pragma once

#include "app/net/HttpRequestManager.h"

#include <optional>

/// Downloads stored files, without retries. Status 200 to 299 and 304 (not modified) are a success.
namespace client::HTTP2Helper {

/// Downloads the file. Returns none if the URL is not for reading. Throws on a network error.
platform::Task<std::optional<HttpResponse>> Execute(StorageUrl url);
platform::Task<HttpResponse> Get(std::string url, platform::NameValuePairs headers);

} // namespace client::HTTP2Helper
