#include "services/storage/CloudSaves.h"

#include "analytics/Stats.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::Task;

namespace {
/// Preference that holds the number of the day since which the service has refused all saves.
constexpr const char* refusedSinceKey = "SavesRefusedSince";
platform::Preferences& DevicePreferences() { return platform::Devices::Get().store.preferences; }
int DayNumber(platform::Time time) { return int(platform::DayOf(time).time_since_epoch().count()); }
} // namespace

bool AreSavesRefused(platform::Time now) {
    return DevicePreferences().HasKey(refusedSinceKey) &&
           DayNumber(now) - DevicePreferences().GetInt(refusedSinceKey) >= 2;
}

void CloudSaves::RecordSaveResult(bool isAccepted) {
    if (isAccepted != DevicePreferences().HasKey(refusedSinceKey)) return;
    isAccepted ? DevicePreferences().DeleteKey(refusedSinceKey)
               : DevicePreferences().SetInt(refusedSinceKey, DayNumber(gameTime()));
    DevicePreferences().Save();
}

Task<bool> CloudSaves::Init(std::vector<std::string> blobNames) {
    const std::chrono::year_month_day day(platform::DayOf(gameTime()));
    const std::string suffix =
        fmt::format("-Archive-{}-{}-{}", int(day.year()), unsigned(day.month()), unsigned(day.day()));
    std::vector<DesiredUrl> requests;
    for (const std::string& name : blobNames) {
        requests.push_back({SignedUrlAction::Get, "GameSave", name});
        requests.push_back({SignedUrlAction::Post, "GameSave", name});
        requests.push_back({SignedUrlAction::Post, "GameSave", name + suffix});
    }
    const GetSignedUrlResult urlResult = co_await storage->GetSignedUrls(std::move(requests));
    if (!urlResult.Successful) {
        logger.Error("Failed to fetch a storage url {}", urlResult.ErrorCode);
        co_return false;
    }
    auto url = urlResult.StorageUrls.begin();
    for (const std::string& name : blobNames) {
        SignedUrls& urls = signedUrls[name];
        for (StorageUrl* target : {&urls.read, &urls.write, &urls.archive}) *target = *url++;
    }
    co_return true;
}

const CloudSaves::SignedUrls* CloudSaves::Find(const std::string& blobName, const char* purpose) const {
    const auto found = signedUrls.find(blobName);
    if (found != signedUrls.end()) return &found->second;
    logger.Error("Wanted to {} {} but had no signed url available", purpose, blobName);
    return nullptr;
}

Task<SaveStateFetchResult> CloudSaves::Fetch(std::string blobName) {
    const SignedUrls* urls = Find(blobName, "read");
    if (!urls) co_return SaveStateFetchResult();
    const HttpResponse response = co_await ServiceLocator::Requests->Get(
        urls->read.FullUrl, {.retry = true, .fourOhThreeIsFine = true, .hasBakedQueryString = true});
    if (!response.Success) {
        logger.Error("Request failed fetching {} - {} {}", blobName, response.StatusCode, response.Error);
        co_return SaveStateFetchResult();
    }
    if (response.StatusCode == 403 || response.Bytes.empty()) co_return SaveStateFetchResult{.Successful = true};
    game::SaveState state;
    if (!state.ParseFromString(response.Bytes)) {
        logger.Error("Caught parse error: {} is not a save", blobName);
        // The save in the cloud is invalid; a retry would not help, so the local save is used.
        co_return SaveStateFetchResult{.Successful = true};
    }
    co_return SaveStateFetchResult{true, std::move(state)};
}

Task<bool> CloudSaves::Upload(StorageUrl url, std::string data, std::string binaryData, bool isMainSave) {
    game::SaveState state;
    state.set_application_version(applicationVersion);
    *state.mutable_last_modified() = game::ToTimestamp(gameTime());
    state.set_pay_load(std::move(data));
    state.set_pay_load_binary(std::move(binaryData));
    constexpr int forbidden = 403;
    const std::string blobId = url.BlobId;
    const HttpResponse response = co_await storage->Write(std::move(url), state.SerializeAsString());
    const bool isAnswer = response.StatusCode != 0 && response.StatusCode != StorageManager::NotTheCurrentSession;
    if (isMainSave && isAnswer) RecordSaveResult(response.Success);
    if (response.Success) co_return true;
    logger.Error("Failed to post to signed url {} - {} {}", blobId, response.StatusCode, response.Error);
    // The signed URLs expire if the game stays open for more than a week. In that case, requests new ones.
    if (response.StatusCode == forbidden) {
        const auto names = signedUrls | std::views::keys;
        co_await Init({names.begin(), names.end()});
    }
    if (isMainSave)
        Stats::Count(StatsAction::save_state_failed,
                     {{StatsProp::error, response.Error}, {StatsProp::error_details, response.Bytes}});
    co_return false;
}

Task<bool> CloudSaves::Save(std::string blobName, std::string data, std::string binaryData) {
    const SignedUrls* urls = Find(blobName, "save");
    if (!urls) co_return false;
    co_return co_await Upload(urls->write, std::move(data), std::move(binaryData), true);
}

Task<bool> CloudSaves::Archive(std::string blobName, std::string data, std::string binaryData) {
    const SignedUrls* urls = Find(blobName, "archive");
    if (!urls) co_return false;
    co_return co_await Upload(urls->archive, std::move(data), std::move(binaryData), false);
}

} // namespace client
