#pragma once

#include "platform/core/Time.h"
#include "platform/net/HttpClient.h"

#include <string>

namespace client {

enum class SignedUrlAction { Get = 0, Post = 1 };

/// An address at which the game may read or write one stored file, as the storage service issued it. Whoever knows it
/// can use it, so it never appears in a log.
struct StorageUrl {
    SignedUrlAction Action = SignedUrlAction::Get;
    std::string BlobName;
    std::string BlobId;
    std::string SubjectId;
    std::string FullUrl;
    platform::Time ExpiresOn;
    std::string UrlRequestId;
    platform::NamedTexts MetaData; ///< sent as headers with every use
};

} // namespace client
