#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdSettings.h"
#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// A format of ads that are preloaded and then shown over the whole screen.
struct VideoFormat {
    platform::AdFormat format;
    const char* name;                    // name in the log
    const char *defaultPlacement, *high; // names of the normal and the high-CPM placements
    ExperimentName highExperiment;       // enables the high-CPM placement
    const char* retryMaxKey;             // remote configuration key of the maximum number of retries; empty for none
    const char* category;                // key of the average CPM
    std::chrono::seconds loadTimeout{0}; // timeout if the player waits for the ad to load
    const char *failedToLoad = "", *timedOut = ""; // names of the errors in analytics
    StatsAction started, startedHigh, succeeded, succeededHigh, failed, failedHigh;
};
extern const VideoFormat InterstitialFormat, RewardedFormat, AppOpenFormat;

/// The result of loading an ad while the player waits.
struct AwaitedAd {
    std::optional<AdPlacement> Placement; // the placement that was tried
    const char* Problem = nullptr;        // the error for analytics; null if the ad is ready
    bool DidTimeOut = false;
};

/// Keeps ads of one format loaded, retries when that fails, and knows which ad pays best.
class LoadedAds : public platform::Object {
public:
    LoadedAds(const VideoFormat& kind, std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids,
              std::shared_ptr<AdAdvisor> advisor)
        : kind(kind), settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    /// Loads the first ads when the network has started.
    void LoadFirst();
    /// Loads a high-CPM ad, if an experiment enables them.
    void LoadHighCpm();
    /// Loads the next ad after one was shown.
    void LoadNext();
    void OnEvent(const platform::AdEvent& event);
    /// Called every frame. After the last failed retry, it starts over some minutes later.
    void Update();

    /// Whether an ad can be offered.
    bool IsReady() const { return !settings->TestNoAdFill && FindReady(); }
    /// The ad to show: the first high-CPM one, else any. Under an experiment it is the one with the highest CPM.
    const AdPlacement* FindReady() const;
    const AdPlacement* FindReadyHighCpm() const;
    /// The CPM of the unit's last ad, in dollars; 0 if none was loaded.
    double Cpm(const std::string& unit) const;
    const VideoFormat& Kind() const { return kind; }
    std::optional<float> LastCpm() const { return lastCpm; }

    /// Loads an ad while the player waits for it, up to a timeout.
    platform::DetachedTask<AwaitedAd> LoadNow();
    void RecordShown(const AdPlacement& placement);

private:
    /// Returns the unit that is loaded: advice or the remote configuration may replace this one.
    platform::Task<std::string> Load(std::string unit, bool isAwaited = false);
    platform::Task<void> LoadAfter(std::string unit, std::chrono::milliseconds delay);
    void OnLoaded(const platform::AdEvent& event, bool isHighCpm);
    void OnFailed(const platform::AdEvent& event, bool isHighCpm);
    void RecordHighCpm(bool wasLoaded) const;
    /// Returns the placement to load next under this name, see AdSettings::Next.
    const AdPlacement* Next(const std::string& name) const;

    const VideoFormat& kind;
    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::map<std::string, double> cpms;
    std::map<std::string, int> failures;
    std::map<std::string, platform::Promise<>> awaited; // loads that the player waits for, by unit
    std::string lastName;                               // name of the placement that was shown last
    std::map<std::string, std::string> lastUnits;       // the unit that was last shown, by name of its placement
    std::optional<float> lastCpm;
    std::optional<platform::Seconds> retryAt; // when to retry after the last failure
};

} // namespace client
