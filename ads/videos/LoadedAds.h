#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdSettings.h"
#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Settings for one format of full-screen ads. These ads are loaded in advance.
struct VideoFormat {
    platform::AdFormat format;
    const char* name;                                // name in log messages
    const char *defaultPlacement, *highCpmPlacement; // names of the two kinds of placements in AdSettings
    ExperimentName highCpmExperiment;                // experiment that enables the high-CPM placements
    /// Key of a setting in the remote configuration: the maximum number of retries after an ad has failed to load. If
    /// the key is empty, there are no retries.
    const char* retryMaxKey;
    const char* category;                          // start of the keys for this format's average CPMs in the record
    std::chrono::seconds loadTimeout{0};           // how long the player waits for an ad to load
    const char *failedToLoad = "", *timedOut = ""; // names of the two errors in analytics
    StatsAction started, startedHighCpm, succeeded, succeededHighCpm, failed, failedHighCpm;
};
extern const VideoFormat InterstitialFormat, RewardedFormat, AppOpenFormat;

/// The result of loading an ad while the player waits for it.
struct AwaitedAd {
    std::optional<AdPlacement> Placement; // the placement whose ad was loaded or failed to load
    const char* Problem = nullptr;        // name of the error in analytics; null if the ad is ready
    bool DidTimeOut = false;
};

/// Loads ads of one format in advance, repeats failed attempts, and chooses which of the loaded ads to show.
class LoadedAds : public platform::Object {
public:
    LoadedAds(const VideoFormat& kind, std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids,
              std::shared_ptr<AdAdvisor> advisor)
        : kind(kind), settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    void LoadFirst();
    /// Loads a high-CPM ad if an experiment enables these ads.
    void LoadHighCpm();
    /// Loads another ad. Called after an ad was shown.
    void LoadNext();
    void OnEvent(const platform::AdEvent& event);
    /// Starts loading again some minutes after all retries have failed. Call this once per frame.
    void Update();

    bool IsReady() const { return !settings->TestNoAdFill && FindReady(); }
    /// Returns the ad to show; null if none is ready. Prefers ads from high-CPM placements. In an experiment, chooses
    /// the ad with the highest CPM instead, whatever its placement is.
    const AdPlacement* FindReady() const;
    const AdPlacement* FindReadyHighCpm() const;
    /// Returns the CPM of the last ad that was loaded for the ad unit, in dollars. 0 if none was loaded.
    double GetCpm(const std::string& unit) const;
    const VideoFormat& Kind() const { return kind; }
    std::optional<float> LastCpm() const { return lastCpm; }

    /// Loads an ad while the player waits for it. Gives up after a timeout.
    platform::DetachedTask<AwaitedAd> LoadNow();
    void RecordShown(const AdPlacement& placement);

private:
    /// Starts loading an ad. Returns the ad unit that is actually loaded, since the AdAdvisor or the remote
    /// configuration may replace `unit`. Empty if ads must not be requested.
    platform::Task<std::string> Load(std::string unit, bool isAwaited = false);
    platform::Task<void> LoadAfter(std::string unit, std::chrono::milliseconds delay);
    void OnLoaded(const platform::AdEvent& event, bool isHighCpm);
    void OnFailed(const platform::AdEvent& event, bool isHighCpm);
    void RecordHighCpm(bool wasLoaded) const;
    /// Returns the placement to load next among those with this name. If none of them has shown an ad yet, returns the
    /// default placement.
    const AdPlacement* FindNextPlacement(const std::string& name) const;

    const VideoFormat& kind;
    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::map<std::string, double> cpms;
    std::map<std::string, int> failedAttempts;
    /// For each ad unit that the player waits for: resolves when its ad has been loaded or has failed to load.
    std::map<std::string, platform::Promise<>> awaitedLoads;
    std::string lastShownPlacement; // name of the placement whose ad was shown last
    // Key: name of a placement; value: its ad unit that was shown last.
    std::map<std::string, std::string> lastShownUnits;
    std::optional<float> lastCpm;
    std::optional<platform::Seconds> retryAt; // when to start loading again after all retries have failed
};

} // namespace client
