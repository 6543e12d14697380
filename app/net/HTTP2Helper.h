#pragma once

#include "app/net/HttpRequestManager.h"

#include <optional>

/// Reads stored files, such as matches, in one attempt. Any status from 200 to 299 is a success, and so is "not
/// modified".
namespace client::HTTP2Helper {

/// None for an address that is not for reading. Fails when no answer comes at all.
platform::Task<std::optional<HttpResponse>> Execute(StorageUrl url);
platform::Task<HttpResponse> Get(std::string url, platform::NamedTexts headers);

} // namespace client::HTTP2Helper
