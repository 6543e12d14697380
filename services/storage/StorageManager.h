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

/// A file for which a signed URL is requested. Player id 0 stands for the current player.
struct DesiredUrl {
    SignedUrlAction Action = SignedUrlAction::Get;
    std::string BlobName, BlobId, SubjectId;
    std::int64_t PlayerId = 0;
    std::string UrlRequestId; ///< identifies the file in the response; set when the request is sent
};

struct GetSignedUrlResult {
    bool Successful = false;
    int ErrorCode = 0;
    std::vector<StorageUrl> StorageUrls; ///< in the order in which they were requested
};

/// Parses a signed URL. If it is invalid, logs the reason and returns none.
std::optional<StorageUrl> ParseStorageUrl(const json::object& members, bool requireRequestId);

/// Stores files in the cloud through signed URLs. Only one device can have the player's current session; the service
/// refuses uploads from all others.
class StorageManager : public platform::Object {
public:
    /// Starts a session for this device. This ends the session of any other device.
    platform::Task<bool> Init(ServiceCaller caller);
    /// Whether this device still has the current session; false if the service does not respond.
    platform::Task<bool> ValidateSession();
    /// Like ValidateSession, but returns none if the service does not respond.
    platform::Task<std::optional<bool>> CheckSession();
    platform::Task<GetSignedUrlResult> GetSignedUrls(std::vector<DesiredUrl> urls);
    platform::Task<std::optional<StorageUrl>> GetSignedUrl(DesiredUrl url);
    /// HTTP status with which the service refuses an upload because another device has the current session.
    static constexpr int NotTheCurrentSession = 409;
    platform::Task<HttpResponse> Write(StorageUrl url, std::string bytes);

    /// Called each time a response shows that another device has the current session.
    std::function<void()> OnStorageSessionInvalidated;

private:
    void ReportInvalidSession();

    ServiceCaller caller;
    std::string storageSessionValue;
};

/// Returns whether another device has taken over the player's session; false if the service does not answer within
/// three seconds. Check this before a purchase, since the save of the other device may not contain the purchase.
platform::Task<bool> DetectOtherDevice();

} // namespace client
