#pragma once

#include "analytics/AnalyticsProvider.h"

#include <deque>
#include <functional>
#include <vector>

namespace client {

/// Sends events to all analytics services, each with its own sampling. Nothing is sent without consent: until the
/// player has answered, the latest reports are queued, and a refusal drops them. A failing service affects neither the
/// others nor the game.
class AnalyticsManager {
public:
    /// Receives every action immediately, even without consent. For tests and tools: the data must not leave the
    /// device.
    using Listener = std::function<void(StatsAction, const StatsProps&)>;
    void AddProvider(Listener listener) { listeners.push_back(std::move(listener)); }
    void AddProvider(std::shared_ptr<AnalyticsProvider> provider, Sampler sampler = {});
    /// Adds the analytics services of the released game.
    void AddStandardProviders();
    /// Reports the player's properties through `set`. Called at most once per frame; only changed values are sent.
    std::function<void(const std::function<void(StatsUserProp, json::value)>& set)> describePlayer;

    void Count(StatsAction action, StatsProps properties);

    void SetUserId(std::int64_t id);
    void SetAttribution(const platform::InstallSource& source);
    void SetPlayerProperty(StatsUserProp property, json::value value) {
        SetPlayerProperty(std::string(NameOf(property)), std::move(value));
    }
    /// For properties that StatsUserProp does not list.
    void SetPlayerProperty(const std::string& property, json::value value);
    void LogTarnwickExperiments(std::map<std::string, int> assigned);
    /// Reports the experiments of rewarded play.
    void LogRewardedExperiments(std::map<std::string, int> assigned);
    /// Sets the player's group in an A/B test that runs outside the game.
    void SetSplitTest(const std::string& name);
    void SetTokens(const std::string& userToken, const std::string& gameToken);
    void LogInstall();
    void LogDAU();
    void LogRevenue(const Purchase& purchase);
    void LogMilestone(const std::string& name);
    void LogSubscriptionBegin(const std::string& productId, int pennies, int durationDays, int freeDays);
    void LogAdStart(const std::string& type, const std::string& source);
    void LogAdImpression(const PaidAdView& view);
    /// Reads the "Analytics" section of the remote configuration.
    void LoadInstrumentationConfiguration(const json::object& analytics);

    void Update();
    void OnPause();

private:
    struct Destination {
        std::shared_ptr<AnalyticsProvider> provider;
        bool hasStarted = false;
        std::map<std::string, json::value, std::less<>> sentProperties; ///< player properties as last sent
        std::map<std::string, int> facts;                               ///< last version of each fact that was sent
    };
    using Report = std::function<void(Destination&)>;

    /// Sends, queues or drops the report, depending on the player's consent.
    void SendOrQueue(Report report);
    void SendNow(const Report& report);
    /// Stores a lasting fact, such as the user id. Each service gets the latest version, even if it starts later.
    void SetFact(const std::string& fact, Report report);
    /// Calls `work` for every service. Exceptions are logged.
    void ForEach(const Report& work);
    void RefreshPlayer();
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
