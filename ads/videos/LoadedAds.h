#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdSettings.h"
#include "analytics/Stats.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// One of the formats that are loaded ahead and then cover the screen.
struct VideoFormat {
    platform::AdFormat format;
    const char *usual, *high;   // names of the placements
    const char* highExperiment; // who has the ones that pay more
    const char* retryMaxKey;    // of the remote configuration
    const char* category;       // of the averages of what ads pay
    platform::Seconds patience; // of somebody who waits for one to load
    StatsAction started, startedHigh, succeeded, succeededHigh, failed, failedHigh, clicked;
    int retries = 1; // unless the remote configuration says otherwise
};
extern const VideoFormat InterstitialFormat, RewardedFormat, AppOpenFormat;

/// Keeps ads of one format loaded, tries again for a while where that fails, and knows which of them pays best.
class LoadedAds : public platform::Object {
public:
    LoadedAds(const VideoFormat& kind, std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids,
              std::shared_ptr<AdAdvisor> advisor)
        : kind(kind), settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    /// What is asked for at the start.
    void LoadFirst();
    /// Those that pay more, for players who have them.
    void LoadHighCpm();
    /// After one was shown: the next placement's.
    void LoadNext();
    void OnEvent(const platform::AdEvent& event);

    /// Of those that pay more the first, else any; with an experiment the one that really pays most.
    const AdPlacement* Ready() const;
    const AdPlacement* ReadyHighCpm() const;
    /// What the unit was last loaded at, in dollars for a thousand views.
    double Cpm(const std::string& unit) const;

    const VideoFormat& Kind() const { return kind; }
    std::optional<float> LastCpm() const { return lastCpm; }

    /// Loads one that is not there yet, for somebody who waits for it. None when that fails or takes too long.
    platform::Task<const AdPlacement*> LoadNow();
    void NoteShown(const AdPlacement& placement) { lastShown = placement.Unit, lastName = placement.FriendlyName; }

private:
    /// The unit that is really loaded: advice or the remote configuration may name another one.
    platform::Task<std::string> Load(std::string unit);
    platform::Task<void> LoadAgain(std::string unit, std::chrono::milliseconds delay);
    void OnLoaded(const platform::AdEvent& event, bool isHigh);
    void OnFailed(const platform::AdEvent& event, bool isHigh);
    void NoteHighCpm(bool isThere) const;
    std::vector<const AdPlacement*> All() const;

    const VideoFormat& kind;
    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::map<std::string, double> cpms;
    std::map<std::string, int> failures;
    std::map<std::string, platform::Promise<bool>> awaited;
    std::string lastShown, lastName;
    std::optional<float> lastCpm;
};

/// Whether ads may be asked for now: not without consent, nor on devices that cannot bear them.
bool CanAskForAds();

} // namespace client
