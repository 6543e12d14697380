#pragma once

#include "analytics/AnalyticsProvider.h"

#include <deque>
#include <functional>
#include <vector>

namespace client {

/// Tells every service what players do, each in its own form and as often as it wants to hear it. Nothing is told
/// before the player has agreed to that: until he answers, the latest reports wait, and a refusal drops them. A service
/// that fails disturbs neither the others nor the game.
class AnalyticsManager {
public:
    /// Hears every counted action at once. For tests and tools: nothing of it may leave the device.
    using Listener = std::function<void(StatsAction, const StatsProps&)>;
    void AddProvider(Listener listener) { listeners.push_back(std::move(listener)); }
    void AddProvider(std::shared_ptr<AnalyticsProvider> provider, Sampler sampler = {});
    /// The services that the game reports to.
    void AddStandardProviders();
    /// What is known about the player, by name. Asked at most once per frame; only what has changed is told.
    std::function<void(const std::function<void(StatsUserProp, json::value)>& set)> describePlayer;

    void Count(StatsAction action, StatsProps properties);

    void SetUserId(std::int64_t id);
    void SetAttribution(const platform::InstallSource& source);
    void SetPlayerProperty(StatsUserProp property, json::value value) {
        SetPlayerProperty(std::string(NameOf(property)), std::move(value));
    }
    /// For names that come from the player's record.
    void SetPlayerProperty(const std::string& property, json::value value);
    void LogTarnwickExperiments(std::map<std::string, int> assigned);
    /// Tells the experiments of whoever plays for money.
    void LogRewardedExperiments(std::map<std::string, int> assigned);
    /// The player's part in a test of the makers that runs outside the game.
    void SetSplitTest(const std::string& name);
    void SetTokens(const std::string& userToken, const std::string& gameToken);
    void LogInstall();
    void LogDAU();
    void LogRevenue(const Purchase& purchase);
    void LogMilestone(const std::string& name);
    void LogSubscriptionBegin(const std::string& productId, int pennies, int durationDays, int freeDays);
    void LogAdStart(const std::string& type, const std::string& source);
    void LogAdImpression(const PaidAdView& view);
    /// The part "Analytics" of the makers' settings.
    void LoadInstrumentationConfiguration(const json::object& analytics);

    void Update();
    void OnPause();

private:
    struct Strategy {
        std::shared_ptr<AnalyticsProvider> provider;
        bool hasStarted = false;
        std::map<std::string, json::value, std::less<>> told; ///< about the player
        std::map<std::string, int> facts;                     ///< their editions that it has heard
    };
    using Report = std::function<void(Strategy&)>;

    /// Now, later or never, as the player's consent has it.
    void Tell(Report report);
    void TellNow(const Report& report);
    /// What stays true, such as who plays: each service hears its latest edition, also one that starts later.
    void Know(const std::string& fact, Report report);
    /// For what is not about the player.
    void ForEach(const Report& work);
    void RefreshPlayer();
    void TellExperiments();
    static void SetProperty(Strategy& strategy, std::string_view name, const json::value& value);

    std::map<std::string, int> experiments, rewardedExperiments;
    std::vector<Listener> listeners;
    std::vector<Strategy> strategies;
    std::deque<Report> waiting;
    std::map<std::string, std::pair<int, Report>> facts;
    long refreshedFrame = -1;
};

} // namespace client
