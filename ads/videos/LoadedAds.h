#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdSettings.h"
#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// One of the formats that are loaded ahead and then cover the screen.
struct VideoFormat {
    platform::AdFormat format;
    const char* name;                              // in the log
    const char *usual, *high;                      // names of the placements
    ExperimentName highExperiment;                 // who has the ones that pay more
    const char* retryMaxKey;                       // of the remote configuration; without it none is tried again
    const char* category;                          // of the averages of what ads pay
    std::chrono::seconds patience{0};              // of somebody who waits for one to load
    const char *failedToLoad = "", *timedOut = ""; // what analytics calls the ends that can have
    StatsAction started, startedHigh, succeeded, succeededHigh, failed, failedHigh;
};
extern const VideoFormat InterstitialFormat, RewardedFormat, AppOpenFormat;

/// What became of the wish for an ad that had yet to be loaded.
struct AwaitedAd {
    std::optional<AdPlacement> Placement; // that was tried
    const char* Problem = nullptr;        // why there is nothing to see after all
    bool DidTimeOut = false;
};

/// Keeps ads of one format loaded, tries again for a while where that fails, and knows which of them pays best.
class LoadedAds : public platform::Object {
public:
    LoadedAds(const VideoFormat& kind, std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids,
              std::shared_ptr<AdAdvisor> advisor)
        : kind(kind), settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    /// What is asked for at the start.
    void LoadFirst();
    /// Loads the ads that pay more, for players who have them.
    void LoadHighCpm();
    /// After one was shown.
    void LoadNext();
    void OnEvent(const platform::AdEvent& event);
    /// Once a frame: when every try has failed, it begins anew after a while.
    void Update();

    /// Whether one can be offered.
    bool IsReady() const { return !settings->TestNoAdFill && Ready(); }
    /// The ad to show: the first of those that pay more, else any; with an experiment the one that really pays most.
    const AdPlacement* Ready() const;
    const AdPlacement* ReadyHighCpm() const;
    /// What the unit was last loaded at, in dollars for a thousand views.
    double Cpm(const std::string& unit) const;
    const VideoFormat& Kind() const { return kind; }
    std::optional<float> LastCpm() const { return lastCpm; }

    /// Loads one that is not there yet, for somebody who waits for it.
    platform::Errand<AwaitedAd> LoadNow();
    void NoteShown(const AdPlacement& placement);

private:
    /// The unit that is really loaded: advice or the remote configuration may name another one.
    platform::Task<std::string> Load(std::string unit, bool isAwaited = false);
    platform::Task<void> LoadAgain(std::string unit, std::chrono::milliseconds delay);
    void OnLoaded(const platform::AdEvent& event, bool isHigh);
    void OnFailed(const platform::AdEvent& event, bool isHigh);
    void NoteHighCpm(bool isThere) const;
    /// The unit that follows the last one of that name.
    const AdPlacement* Next(const std::string& name) const;

    const VideoFormat& kind;
    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::map<std::string, double> cpms;
    std::map<std::string, int> failures;
    std::map<std::string, platform::Promise<>> awaited; // by somebody, until there is an answer
    std::string lastName;                               // of the placement that was shown last
    std::map<std::string, std::string> lastUnits;       // by name
    std::optional<float> lastCpm;
    std::optional<platform::Seconds> beginsAnewAt; // real time
};

} // namespace client
