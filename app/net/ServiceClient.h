#pragma once

#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"
#include "protocol/Refusal.h"

#include <cstdint>
#include <functional>
#include <string>

namespace client {

/// Returns the host of the players' service, such as "127.0.0.1:4711"; empty when the game runs offline.
std::string ApiHost();
/// Sets the host. An empty text restores the default host from the environment or the settings.
void SetApiHost(std::string host);
/// Turns offline mode on or off. In offline mode, all requests fail immediately.
void SetOffline(bool value);
/// In offline mode, returns the host that the game would use otherwise. Returns an empty text if offline mode is off.
std::string UnreachableHost();

/// Error codes that all services share. Each service adds its own.
namespace ServiceError {
constexpr int OK = 0, UnknownErrorCode = int(game::Refusal::Unknown),
              RequestTimedOutErrorCode = int(game::Refusal::NoAnswer),
              ResponseParseError = int(game::Refusal::Unreadable),
              InvalidUserSessionToken = int(game::Refusal::BadToken),
              ExpiredUserSessionToken = int(game::Refusal::ExpiredToken),
              UnknownUserAccountId = int(game::Refusal::UnknownAccount);
}

/// Whether the player has to sign in again, because the token is invalid or expired, or the account no longer exists.
bool IsTokenRejected(int errorCode);
/// Sets the function that is called when the service rejects the session token of a request. It receives that token.
void SetTokenRejectedCallback(std::function<void(const std::string& userToken)> callback);

/// The service's response to a request. If the request fails, `ErrorCode` gives the reason; no exception is thrown.
struct ServiceResponse {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    json::object Members; ///< the whole response; empty if it could not be parsed
};

/// Responses can arrive out of order. This class rejects a response if a newer one has already arrived.
class LatestResponse {
public:
    bool AcceptIfLatest(const json::object& response);

private:
    std::int64_t latestNumber = 0;
};

struct ServiceFormat {
    std::string_view path;
    std::string_view subAction; ///< name of a second parameter besides "Action"; empty for none
    std::string_view extraKey;  ///< name of an additional field that each request has: "DeviceModel" or "Language"
    bool isSigned = false;
};
namespace Services {
constexpr ServiceFormat Storage{"/Storage", "", "DeviceModel"}, PromoCodes{"/PromoCodes", "", "DeviceModel"},
    Links{"/Links", "LinkAction", "Language", true}, Social{"/Social", "", "Language", true},
    SocialCompressed{"/SocialCompressed", "", "Language", true};
} // namespace Services

/// The player, the game and the device that a request comes from. CallService adds them to each request.
struct ServiceCaller {
    std::int64_t AppId = 0;
    std::string GameSessionToken, UserSessionToken, AppVersion, DeviceId, DeviceLanguage;
};

/// Sends an action. The body has the fields that all requests share, followed by `members`.
platform::Task<ServiceResponse> CallService(ServiceFormat format, ServiceCaller caller, std::string action,
                                            std::string subAction, json::object members);
/// Sends a request with exactly this body, without the fields that CallService adds.
platform::Task<ServiceResponse> PostAction(std::string path, platform::NameValuePairs query, json::object body,
                                           bool isSigned);

/// Returns compact JSON that contains only ASCII characters. Requests are signed and sent in this form.
std::string ToAsciiJson(const json::value& value);
/// Returns the signature of a request body.
std::string HashBody(std::string_view body);
/// Returns the authorization header for the players' service; none for any other host.
platform::NameValuePairs AuthHeaders(const std::string& url);
/// Converts a text to a JSON string, or to null if the text is empty.
json::value TextOrNull(const std::string& text);

} // namespace client
