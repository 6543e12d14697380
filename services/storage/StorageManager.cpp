#include "services/storage/StorageManager.h"

#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/motion/Tween.h"

namespace client {

using platform::Task;

namespace {

json::object ToJson(const DesiredUrl& url) {
    json::object members{{"BlobName", url.BlobName}};
    if (!url.BlobId.empty()) members["BlobId"] = url.BlobId;
    if (!url.SubjectId.empty()) members["SubjectId"] = url.SubjectId;
    members["Action"] = url.Action == SignedUrlAction::Get ? "Get" : "Post";
    members["UrlRequestId"] = url.UrlRequestId;
    members["PlayerId"] = url.PlayerId;
    members["MetaData"] = json::object();
    return members;
}

/// Returns the signed URLs in the order in which they were requested.
GetSignedUrlResult SortByRequest(const json::object& urlsById, const std::vector<DesiredUrl>& requests) {
    std::vector<std::optional<StorageUrl>> urlsInOrder(requests.size());
    for (const auto& [key, entry] : urlsById) {
        auto url = entry.is_object() ? ParseStorageUrl(entry.get_object(), true) : std::nullopt;
        if (!url) {
            logger.Error("Failed to parse storage url");
            return {.ErrorCode = ServiceError::ResponseParseError};
        }
        const auto request = std::ranges::find(requests, url->UrlRequestId, &DesiredUrl::UrlRequestId);
        if (request == requests.end()) {
            logger.Error("Unknown url in response {} - {}", url->UrlRequestId, url->BlobName);
            return {.ErrorCode = StorageErrorCodes::UnknownSignedUrlInResponse};
        }
        urlsInOrder[std::size_t(request - requests.begin())] = std::move(url);
    }
    GetSignedUrlResult result{.Successful = true};
    for (auto& url : urlsInOrder)
        if (url) result.StorageUrls.push_back(std::move(*url));
    if (result.StorageUrls.size() == requests.size()) return result;
    logger.Error("Missing one or more signed urls. Requested {} but only got {}", requests.size(),
                 result.StorageUrls.size());
    return {.ErrorCode = StorageErrorCodes::MissingSignedUrl};
}

} // namespace

std::optional<StorageUrl> ParseStorageUrl(const json::object& members, bool requireRequestId) {
    const auto failParsing = [](const std::string& reason) -> std::optional<StorageUrl> {
        logger.Error("{}", reason);
        return {};
    };
    StorageUrl url;
    const std::string action = SafeGetString(members, "Action");
    if (action != "Get" && action != "Post") return failParsing("Unknown action " + action);
    url.Action = action == "Get" ? SignedUrlAction::Get : SignedUrlAction::Post;
    url.UrlRequestId = SafeGetString(members, "UrlRequestId");
    if (url.UrlRequestId.empty() && requireRequestId) return failParsing("Unset url request id");
    url.FullUrl = SafeGetString(members, "FullUrl");
    if (url.FullUrl.empty()) return failParsing("Unset full url");
    url.BlobName = SafeGetString(members, "BlobName");
    if (url.BlobName.empty()) return failParsing("Unset blob name");
    url.BlobId = SafeGetString(members, "BlobId");
    url.SubjectId = SafeGetString(members, "SubjectId");
    if (SafeGetLong(members, "ExpiresOn") <= 0) return failParsing("Url had a bad expiry time on it");
    url.ExpiresOn = SafeGetDateTime(members, "ExpiresOn");
    if (const json::object* headers = SafeGetDict(members, "MetaData"))
        for (const auto& [name, value] : *headers)
            if (value.is_string()) url.MetaData.emplace_back(name, value.get_string());
    return url;
}

Task<bool> StorageManager::Init(ServiceCaller newCaller) {
    caller = std::move(newCaller);
    const auto startTime = std::int64_t(platform::ToUnixTime(platform::UtcClock::now()));
    const ServiceResponse response = co_await CallService(Services::Storage, caller, "StorageSession", "",
                                                          {{"ShouldCreate", true}, {"BeganOn", startTime}});
    if (!response.Successful) logger.Error("Failed to create a storage session {}", response.ErrorCode);
    storageSessionValue = SafeGetString(response.Members, "SessionId");
    co_return response.Successful;
}

Task<bool> StorageManager::ValidateSession() {
    const auto isValid = co_await CheckSession();
    co_return isValid.value_or(false);
}

Task<std::optional<bool>> StorageManager::CheckSession() {
    if (storageSessionValue.empty()) co_return true;
    const ServiceResponse response = co_await CallService(
        Services::Storage, caller, "StorageSession", "", {{"ShouldCreate", false}, {"SessionId", storageSessionValue}});
    if (!response.Successful && IsTokenRejected(response.ErrorCode)) co_return false;
    if (!response.Successful || !response.Members.contains("SessionValid")) co_return std::nullopt;
    if (SafeGetBool(response.Members, "SessionValid")) co_return true;
    ReportInvalidSession();
    co_return false;
}

void StorageManager::ReportInvalidSession() {
    logger.Error("Storage session became invalid!");
    if (OnStorageSessionInvalidated) OnStorageSessionInvalidated();
}

Task<HttpResponse> StorageManager::Write(StorageUrl url, std::string bytes) {
    url.MetaData.emplace_back("Storage-Session", storageSessionValue);
    HttpResponse response = co_await ServiceLocator::Requests->Execute(std::move(url), std::move(bytes));
    if (response.StatusCode == NotTheCurrentSession) ReportInvalidSession();
    co_return response;
}

Task<bool> DetectOtherDevice() {
    const std::shared_ptr storage = ServiceLocator::StorageManager;
    if (!storage) co_return false;
    platform::Promise<bool> hasOtherDevice;
    platform::Tween timeout =
        platform::CallAfter(platform::Seconds(3), [hasOtherDevice] mutable { hasOtherDevice.Resolve(false); });
    WrapErrors([](std::shared_ptr<StorageManager> storageManager, platform::Promise<bool> answer) -> Task<void> {
        const auto isValid = co_await storageManager->CheckSession();
        answer.Resolve(!isValid.value_or(true));
    }(storage, hasOtherDevice));
    const bool wasDetected = co_await hasOtherDevice;
    timeout.Stop();
    co_return wasDetected;
}

Task<GetSignedUrlResult> StorageManager::GetSignedUrls(std::vector<DesiredUrl> urls) {
    json::array requests;
    for (DesiredUrl& url : urls) {
        if (url.UrlRequestId.empty()) url.UrlRequestId = NewGuid();
        requests.push_back(ToJson(url));
    }
    const ServiceResponse response = co_await CallService(Services::Storage, caller, "GenerateSignedUrl", "",
                                                          {{"RequestedUrls", std::move(requests)}});
    if (!response.Successful) co_return GetSignedUrlResult{.ErrorCode = response.ErrorCode};
    const json::object* urlsById = SafeGetDict(response.Members, "Urls");
    if (!urlsById) {
        logger.Error("No urls returned");
        co_return GetSignedUrlResult{.ErrorCode = StorageErrorCodes::MissingSignedUrl};
    }
    co_return SortByRequest(*urlsById, urls);
}

Task<std::optional<StorageUrl>> StorageManager::GetSignedUrl(DesiredUrl url) {
    GetSignedUrlResult result = co_await GetSignedUrls({std::move(url)});
    if (!result.Successful) co_return std::nullopt;
    co_return std::move(result.StorageUrls.front());
}

} // namespace client
