#pragma once

#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "platform/net/HttpClient.h"
#include "protocol/Refusal.h"

#include <cstdint>
#include <functional>
#include <string>

namespace client {

/// Where the players' service listens, such as "127.0.0.1:4711". Empty without one: then the game plays alone.
std::string ApiHost();
/// Goes before what the environment and the settings say.
void SetApiHost(std::string host);
/// Does without it from now on, since it cannot be reached, or tries it again.
void LeaveHost(bool isLeft);
/// The one that was left; else empty.
std::string LeftHost();

/// What every service may answer. Each adds numbers of its own.
namespace ServiceError {
constexpr int OK = 0, UnknownErrorCode = int(game::Refusal::Unknown),
              RequestTimedOutErrorCode = int(game::Refusal::NoAnswer),
              ResponseParseError = int(game::Refusal::Unreadable),
              InvalidUserSessionToken = int(game::Refusal::BadToken),
              ExpiredUserSessionToken = int(game::Refusal::ExpiredToken),
              UnknownUserAccountId = int(game::Refusal::UnknownAccount);
}

/// Whoever asked has to say anew who he is: his account has another password, was deleted, or is not there any more.
bool IsTokenOver(int errorCode);
/// Called with the account's token each time that a service does not take it any more.
void SetTokenOver(std::function<void(const std::string& userToken)> call);

/// A refusal is an answer like any other; whoever asked decides what follows.
struct ServiceAnswer {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    json::object Members; ///< the whole answer; empty when none could be read
};

/// Answers may overtake each other on their way: one that says how something stands counts only when none that was
/// given later has said it already.
class LatestAnswer {
public:
    bool Counts(const json::object& answer);

private:
    std::int64_t last = 0;
};

/// How one of the services wants to be asked.
struct ServiceForm {
    std::string_view path;
    std::string_view subAction;  ///< name of the parameter that says more than "Action"; empty: there is none
    std::string_view lastMember; ///< "DeviceModel" or "Language"
    bool isSigned = false;
};
namespace Services {
constexpr ServiceForm Storage{"/Storage", "", "DeviceModel"}, PromoCodes{"/PromoCodes", "", "DeviceModel"},
    Links{"/Links", "LinkAction", "Language", true}, Social{"/Social", "", "Language", true},
    SocialCompressed{"/SocialCompressed", "", "Language", true};
} // namespace Services

/// Who asks. Taken when a client starts, and kept by it until the game restarts.
struct ServiceCaller {
    std::int64_t AppId = 0;
    std::string GameSessionToken, UserSessionToken, AppVersion, DeviceId, DeviceLanguage;
};

/// Sends an action with what every request tells, then the members given.
platform::Task<ServiceAnswer> AskService(ServiceForm form, ServiceCaller caller, std::string action,
                                         std::string subAction, json::object members);
/// Sends a body as it is.
platform::Task<ServiceAnswer> PostAction(std::string path, platform::NamedTexts query, json::object body,
                                         bool isSigned);

/// Compact and pure ASCII, since what is signed must be what is sent.
std::string ToAsciiJson(const json::value& value);
/// Proves that a request comes from the game and arrived whole.
std::string HashBody(std::string_view body);
/// Headers that open the players' service to whoever has its owner's copy of the game. None for any other address.
platform::NamedTexts PassTo(const std::string& url);
/// A text that is not set travels as null.
json::value TextOrNull(const std::string& text);

} // namespace client
