#pragma once

#include "platform/core/Time.h"
#include "platform/net/HttpClient.h"

#include <string>

namespace client {

enum class SignedUrlAction { Get = 0, Post = 1 };

/// A signed URL to read or write one stored file, issued by the storage service. It works for anyone, so never log it.
struct StorageUrl {
    SignedUrlAction Action = SignedUrlAction::Get;
    std::string BlobName;
    std::string BlobId;
    std::string SubjectId;
    std::string FullUrl;
    platform::Time ExpiresOn;
    std::string UrlRequestId;
    platform::NameValuePairs MetaData; ///< headers to send with each request to this URL
};

} // namespace client
