#pragma once

#include "analytics/AnalyticsProvider.h"

#include <deque>
#include <functional>
#include <vector>

namespace client {

/// Sends events to all analytics services, but only with the player's consent.
class AnalyticsManager {
public:
    /// Receives events even without the player's consent, so the data must not leave the device.
    using Listener = std::function<void(StatsAction, const StatsProps&)>;
    void AddProvider(Listener listener) { listeners.push_back(std::move(listener)); }
    void AddProvider(std::shared_ptr<AnalyticsProvider> provider, Sampler sampler = {});
    /// Adds the analytics services that the released game uses.
    void AddStandardProviders();
    /// Callback that calls `set` for each property of the player. It is called at most once per frame. Only properties
    /// that have changed are sent.
    std::function<void(const std::function<void(StatsUserProp, json::value)>& set)> describePlayer;

    void Count(StatsAction action, StatsProps properties);

    void SetUserId(std::int64_t id);
    void SetAttribution(const platform::InstallSource& source);
    void SetPlayerProperty(StatsUserProp property, json::value value) {
        SetPlayerProperty(std::string(NameOf(property)), std::move(value));
    }
    /// Sets a property of the player that is not listed in StatsUserProp.
    void SetPlayerProperty(const std::string& property, json::value value);
    void LogTarnwickExperiments(std::map<std::string, int> assigned);
    /// Reports the player's variants in the experiments of rewarded play, the feature that pays some players for
    /// playing.
    void LogRewardedExperiments(std::map<std::string, int> assigned);
    /// Reports the player's group in an A/B test that is not controlled by the game.
    void SetSplitTest(const std::string& name);
    void SetTokens(const std::string& userToken, const std::string& gameToken);
    void LogInstall();
    void LogDAU();
    void LogRevenue(const Purchase& purchase);
    void LogMilestone(const std::string& name);
    void LogSubscriptionBegin(const std::string& productId, int pennies, int durationDays, int freeDays);
    void LogAdStart(const std::string& type, const std::string& source);
    void LogAdImpression(const PaidAdView& view);
    /// Reads the settings of all analytics services from the "Analytics" section of the remote configuration.
    void LoadInstrumentationConfiguration(const json::object& analytics);

    void Update();
    void OnPause();

private:
    struct Destination {
        std::shared_ptr<AnalyticsProvider> provider;
        bool hasStarted = false;
        /// The player's properties with the values that were last sent.
        std::map<std::string, json::value, std::less<>> sentProperties;
        /// For each fact that was set with SetFact: the version that was last sent to this service. Only newer versions
        /// are sent.
        std::map<std::string, int> facts;
    };
    using Report = std::function<void(Destination&)>;

    /// Sends the report, queues it or drops it, depending on the player's consent.
    void SendOrQueue(Report report);
    void SendNow(const Report& report);
    /// Stores the latest report of a fact about the player. Each analytics service receives the report once, before its
    /// next event.
    void SetFact(const std::string& fact, Report report);
    /// Calls `work` for every service. If it throws for one service, logs the error and continues with the next.
    void ForEach(const Report& work);
    void SendPlayerProperties();
    void SetExperimentsFact();
    static void SetProperty(Destination& destination, std::string_view name, const json::value& value);

    std::map<std::string, int> experiments, rewardedExperiments;
    std::vector<Listener> listeners;
    std::vector<Destination> destinations;
    std::deque<Report> queuedReports;
    std::map<std::string, std::pair<int, Report>> facts;
    long refreshedFrame = -1;
};

} // namespace client
