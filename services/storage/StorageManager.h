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

/// A stored file for which a signed URL is requested. Player 0 is the caller.
struct DesiredUrl {
    SignedUrlAction Action = SignedUrlAction::Get;
    std::string BlobName, BlobId, SubjectId;
    std::int64_t PlayerId = 0;
    std::string UrlRequestId; ///< set when the request is sent
};

struct GetSignedUrlResult {
    bool Successful = false;
    int ErrorCode = 0;
    std::vector<StorageUrl> StorageUrls; ///< in the order of the request
};

/// None if it is malformed; the log says why.
std::optional<StorageUrl> ParseStorageUrl(const json::object& members, bool requireRequestId);

/// Gets signed URLs of stored files, and checks whether another device has taken over the account.
class StorageManager : public platform::Object {
public:
    /// Begins a session, which ends that of any other device.
    platform::Task<bool> Init(ServiceCaller caller);
    /// False if another device has taken over, or without an answer.
    platform::Task<bool> ValidateSession();
    /// Asks the service whether this device still has the session, and tells the player if not. None without an answer.
    platform::Task<std::optional<bool>> CheckSession();
    platform::Task<GetSignedUrlResult> GetSignedUrls(std::vector<DesiredUrl> urls);
    platform::Task<std::optional<StorageUrl>> GetSignedUrl(DesiredUrl url);
    /// Status of an upload that the service refuses, because another device has the current session.
    static constexpr int NotTheCurrentSession = 409;
    platform::Task<HttpResponse> Write(StorageUrl url, std::string bytes);

    /// Called each time an answer says that another device has taken over.
    std::function<void()> OnStorageSessionInvalidated;

private:
    void ReportInvalidSession();

    ServiceCaller caller;
    std::string storageSessionValue;
};

/// Returns whether another device has taken over, or the account was changed there, and tells the player. For use
/// before purchases, which the other device would not know of. False without an answer within three seconds.
platform::Task<bool> DetectOtherDevice();

} // namespace client
