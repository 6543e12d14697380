#pragma once

#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/net/StorageUrl.h"
#include "platform/core/Object.h"

#include <functional>
#include <vector>

namespace client {

namespace StorageErrorCodes {
constexpr int UnknownSignedUrlInResponse = 2001, MissingSignedUrl = 2002;
}

/// A stored file that somebody wants to read or write. Player 0 is whoever asks.
struct DesiredUrl {
    SignedUrlAction Action = SignedUrlAction::Get;
    std::string BlobName, BlobId, SubjectId;
    std::int64_t PlayerId = 0;
    std::string UrlRequestId; ///< made when it is sent
};

struct GetSignedUrlResult {
    bool Successful = false;
    int ErrorCode = 0;
    std::vector<StorageUrl> StorageUrls; ///< in the order of the wishes
};

/// None for one that could not be used; the log says why.
std::optional<StorageUrl> ParseStorageUrl(const json::object& members, bool requireRequestId);

/// Gives addresses of stored files, and knows whether another device has begun to play with this account.
class StorageManager : public platform::Object {
public:
    /// Begins a session, which ends the one of any other device.
    platform::Task<bool> Init(ServiceCaller caller);
    /// False when another device has taken over, and when the service could not be asked.
    platform::Task<bool> ValidateSession();
    /// None where nobody says so.
    platform::Task<std::optional<bool>> IsSessionValid();
    platform::Task<GetSignedUrlResult> GetSignedUrls(std::vector<DesiredUrl> urls);
    platform::Task<std::optional<StorageUrl>> GetSignedUrl(DesiredUrl url);
    /// For what only the device may write on which he plays: the service refuses it from any other, with this status.
    static constexpr int NotTheCurrentSession = 409;
    platform::Task<HttpResponse> Write(StorageUrl url, std::string bytes);

    /// Called each time an answer says that another device has taken over.
    std::function<void()> OnStorageSessionInvalidated;

private:
    void OnInvalid();

    ServiceCaller caller;
    std::string storageSessionValue;
};

/// Whether another device has taken over, or his account was changed there: before something is bought here that its
/// game would not know. The player reads it then. A service that is away or silent forbids nothing.
platform::Task<bool> IsPlayedElsewhere();

} // namespace client
