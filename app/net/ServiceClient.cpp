#include "app/net/ServiceClient.h"

#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceAccess.h"
#include "app/ServiceLocator.h"
#include "app/util/HashUtils.h"
#include "app/util/Lists.h"
#include "app/util/Unicode.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

#include <boost/algorithm/string/predicate.hpp>

namespace client {

using platform::Task;

namespace {
std::string hostOverride;
bool isOffline = false;
std::function<void(const std::string&)> onTokenRejected;

std::string ConfiguredHost() {
    if (!hostOverride.empty()) return hostOverride;
    if (const char* host = std::getenv("QUIBBLETS_BACKEND"); host && *host) return host;
    return Environment::Current ? Environment::Current->Setting("ApiHost") : "";
}

/// Responses of at least this many bytes are parsed on a background thread.
constexpr size_t minBackgroundParseSize = 200'000;
} // namespace

std::string ApiHost() { return isOffline ? "" : ConfiguredHost(); }
std::string UnreachableHost() { return isOffline ? ConfiguredHost() : ""; }
void SetOffline(bool value) { isOffline = value; }

void SetApiHost(std::string host) { hostOverride = std::move(host); }

bool IsTokenRejected(int errorCode) {
    using game::Refusal;
    constexpr std::array reasons{Refusal::BadToken, Refusal::ExpiredToken, Refusal::UnknownAccount,
                                 Refusal::AccountDeleted};
    return Contains(reasons, Refusal(errorCode));
}

void SetTokenRejectedCallback(std::function<void(const std::string&)> callback) {
    onTokenRejected = std::move(callback);
}

bool LatestResponse::AcceptIfLatest(const json::object& response) {
    const std::int64_t number = SafeGetLong(response, "AnswerNumber");
    // The upper 32 bits of the number change when the service restarts.
    const bool isOfSameRun = number >> 32 == latestNumber >> 32;
    if (isOfSameRun && number < latestNumber) return false;
    latestNumber = number;
    return true;
}

std::string ToAsciiJson(const json::value& value) {
    std::string ascii;
    for (const char16_t unit : ToUtf16(json::serialize(value)))
        if (unit < 127)
            ascii += char(unit);
        else
            ascii += fmt::format("\\u{:04x}", unsigned(unit));
    return ascii;
}

std::string HashBody(std::string_view body) {
    std::string digest = CreateMD5(fmt::format("{}:{}", body, Environment::Current->DozoZaduSessionId()));
    std::ranges::transform(digest, digest.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return digest;
}

platform::NameValuePairs AuthHeaders(const std::string& url) {
    const std::string host = platform::HostOf(url), service = platform::HostOf(AddressOfHost(ConfiguredHost()));
    if (!Environment::Current || !IsSafeAddress(url) || !boost::iequals(host, service)) return {};
    return {{"Authorization", HashBody("")}}; // curl does not send this header to another host after a redirect
}

json::value TextOrNull(const std::string& text) { return text.empty() ? json::value() : json::value(text); }

Task<ServiceResponse> PostAction(std::string path, platform::NameValuePairs query, json::object body, bool isSigned) {
    const std::string bodyText = ToAsciiJson(body), action = query.empty() ? path : query.front().second;
    HttpOptions options{.queryParams = std::move(query), .cacheBust = true, .retry = true};
    if (isSigned) options.headers = {{"Session-Id", HashBody(bodyText)}};
    if (ApiHost().empty()) co_return ServiceResponse{.ErrorCode = ServiceError::RequestTimedOutErrorCode};
    HttpResponse response =
        co_await ServiceLocator::Requests->Post(AddressOfHost(ApiHost()) + path, bodyText, std::move(options));
    RecordServiceStatus(int(response.StatusCode));
    if (!response.Success) co_return ServiceResponse{.ErrorCode = ServiceError::RequestTimedOutErrorCode};
    const auto responseText = std::make_shared<const std::string>(std::move(response.Bytes));
    const auto read = [responseText] { return ParseJsonObject(*responseText); };
    auto members = responseText->size() < minBackgroundParseSize ? read() : co_await platform::InBackground(read);
    if (!members) { // do not log the response, which may hold tokens
        logger.Error("Failed to parse response for action {}: {}", action, members.error());
        co_return ServiceResponse{.ErrorCode = ServiceError::ResponseParseError};
    }
    const bool succeeded = SafeGetBool(*members, "Successful");
    const int error = SafeGetInt(*members, "ErrorCode", ServiceError::UnknownErrorCode);
    if (!succeeded && IsTokenRejected(error) && onTokenRejected) {
        const std::string token = SafeGetString(body, "UserSessionToken");
        onTokenRejected(token.empty() ? SafeGetString(body, "sessionToken") : token);
    }
    co_return ServiceResponse{succeeded, error, std::move(*members)};
}

Task<ServiceResponse> CallService(ServiceFormat format, ServiceCaller caller, std::string action, std::string subAction,
                                  json::object members) {
    json::object body{{"DeviceId", caller.DeviceId},
                      {"Platform", "Android"},
                      {"AppId", caller.AppId},
                      {"GameSessionToken", TextOrNull(caller.GameSessionToken)},
                      {"UserSessionToken", TextOrNull(caller.UserSessionToken)},
                      {"AppVersion", caller.AppVersion}};
    body[format.extraKey] =
        format.extraKey == "Language" ? caller.DeviceLanguage : platform::Devices::Get().host.Facts().model;
    for (auto& [name, value] : members) body[name] = std::move(value);
    platform::NameValuePairs query{{"Action", std::move(action)}};
    if (!subAction.empty()) query.emplace_back(format.subAction, std::move(subAction));
    return PostAction(std::string(format.path), std::move(query), std::move(body), format.isSigned);
}

} // namespace client
